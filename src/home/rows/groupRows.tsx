import { map, type Observable, startWith, switchMap, tap } from 'rxjs';
import { joiningLevel } from '../../data/groups/groupLimits';
import { isGroupArchivedFor } from '../../records/groups/Group';
import { type GroupInvitation, GroupsService } from '../../registry/contracts/GroupsService';
import { type GroupTurn, GroupTurns } from '../../registry/contracts/GroupTurns';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { enterFeature } from '../enterFeature';
import { GroupInviteRow, GroupListRow, groupTurnText, KnownGroupRow } from './GroupListRow';
import { HomeListRowActions } from './HomeListRowActions';
import { archivedKey, type HomeRow, type RowSource } from './HomeRow';
import { type KnownGroup, knownGroups } from './knownGroups';
import { setGroupArchived, showArchivedGroupSheet } from './showArchivedGroupSheet';

/** Rows of the player's groups. */
export const groupRows: RowSource = () => {
  const turns = enterFeature('groups').pipe(switchMap(() => service(GroupTurns).all));
  return followKnown('groups', turns, groupRow);
};

/** Rows of invitations to groups. */
export const invitationRows: RowSource = () => {
  const invitations = enterFeature('groups').pipe(switchMap(() => service(GroupsService).invitations));
  return followKnown('invitations', invitations, invitationRow);
};

interface Described extends Pick<HomeRow, 'view'> {
  readonly known: KnownGroup;
}

/**
 * Groups are loaded after the games. Until then their rows stand where home showed them last, so that nothing moves
 * when they arrive.
 */
function followKnown<Item>(
  name: string,
  items: Observable<readonly Item[]>,
  describe: (item: Item) => Described,
): Observable<readonly HomeRow[]> {
  const memory = knownGroups(name);
  const before = memory.read();
  const rows = items.pipe(
    map((found) => found.map(describe)),
    tap((found) => memory.write(found.map(({ known }) => known))),
    map((found) => found.map(({ known, view }) => ({ ...placeOf(known), view }))),
  );
  // Below this level nobody is in a group: new players needn't wait to read that they have no games yet.
  const isNew = (service(OwnPlayer).currentPlayer.user.level ?? 0) < joiningLevel;
  if (before.length === 0 && !isNew) return rows;
  return rows.pipe(
    startWith(before.map((known) => ({ ...placeOf(known), view: <KnownGroupRow {...known} /> }))),
  );
}

function placeOf({ id, list, time, inviterId }: KnownGroup): Omit<HomeRow, 'view'> {
  if (inviterId !== undefined) return { key: `invitation ${id}`, list, rank: 'news', isWaiting: true };
  if (list === 'archived') return { key: archivedKey(id), list };
  return { key: id, list, time: time.toMillis(), isWaiting: list === 'yours' };
}

function invitationRow(invitation: GroupInvitation): Described {
  const { group, invite } = invitation;
  const { id, name, currentStreak } = group;
  const { invitedAt: time, invitedBy: inviterId } = invite;
  return {
    known: { id, name, currentStreak, list: 'yours', time, text: '', inviterId },
    view: <GroupInviteRow {...invitation} />,
  };
}

function groupRow(status: GroupTurn): Described {
  const { group, turn, lastActivity } = status;
  const { id, name, currentStreak } = group;
  const isArchived = isGroupArchivedFor(group, service(OwnPlayer).playerId);
  return {
    known: {
      id,
      name,
      currentStreak,
      list: isArchived ? 'archived' : turn ? 'yours' : 'theirs',
      time: lastActivity,
      text: groupTurnText(status),
      inviterId: undefined,
    },
    view: isArchived ? (
      <GroupListRow {...status} onOpen={showArchivedGroupSheet} />
    ) : (
      <HomeListRowActions
        onSettings={async () =>
          (await import('../../groups/membership/GroupSettings')).showGroupSettings(group)
        }
        onArchive={() => setGroupArchived(group, true)}
      >
        <GroupListRow {...status} />
      </HomeListRowActions>
    ),
  };
}
