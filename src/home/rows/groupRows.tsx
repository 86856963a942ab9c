import { combineLatest, defer, map, startWith, switchMap } from 'rxjs';
import { isGroupArchivedFor } from '../../records/groups/Group';
import { type GroupInvitation, GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import type { GroupTurn } from '../../services/groups/groupTurns';
import { enterGroups } from '../enterGroups';
import { GroupInviteRow, GroupListRow } from '../GroupListRow';
import { groupActions, showArchivedGroupSheet } from '../groupRowActions';
import { RowActions } from '../RowActions';
import type { HomeRow, RowSource } from './HomeRow';

/** Rows of the player's groups and of invitations to groups. */
export const groupRows: RowSource = () =>
  defer(enterGroups).pipe(
    switchMap((turns) => combineLatest([turns, service(GroupsService).invitations.pipe(startWith([]))])),
    map(([turns, invitations]) => [...invitations.map(invitationRow), ...turns.map(groupRow)]),
  );

const invitationRow = (invitation: GroupInvitation): HomeRow => ({
  key: `invitation ${invitation.group.id}`,
  list: 'yours',
  rank: 'news',
  isWaiting: true,
  view: <GroupInviteRow {...invitation} />,
});

function groupRow(status: GroupTurn): HomeRow {
  const { group, turn, lastActivity } = status;
  if (isGroupArchivedFor(group, service(OwnPlayer).playerId)) {
    return {
      key: `archived ${group.id}`,
      list: 'archived',
      view: <GroupListRow {...status} onOpen={showArchivedGroupSheet} />,
    };
  }
  return {
    key: group.id,
    list: turn ? 'yours' : 'theirs',
    time: lastActivity.toMillis(),
    isWaiting: turn !== undefined,
    view: (
      <RowActions actions={groupActions(group)}>
        <GroupListRow {...status} />
      </RowActions>
    ),
  };
}
