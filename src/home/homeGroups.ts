import { catchError, combineLatest, defer, EMPTY, map, type Observable, startWith, switchMap } from 'rxjs';
import { isGroupArchivedFor } from '../records/groups/Group';
import { type GroupInvitation, GroupsService } from '../registry/contracts/GroupsService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Rooms } from '../registry/contracts/Rooms';
import { service } from '../registry/services';
import type { GroupTurn } from '../services/groups/groupTurns';
import { whenStill } from '../state/waits';

/** What the lists of home show of groups. */
export interface HomeGroups {
  readonly active: readonly GroupTurn[];
  readonly archived: readonly GroupTurn[];
  readonly invitations: readonly GroupInvitation[];
}

/** The groups come when the games are there and nothing else is to be done. */
export async function enterGroups(): Promise<Observable<readonly GroupTurn[]>> {
  await whenStill();
  const [{ groupTurns }] = await Promise.all([
    import('../services/groups/groupTurns'),
    service(Rooms).open('groups'),
  ]);
  return groupTurns();
}

export function homeGroups(): Observable<HomeGroups> {
  const { playerId } = service(OwnPlayer);
  return defer(enterGroups).pipe(
    switchMap((turns) => combineLatest([turns, service(GroupsService).invitations.pipe(startWith([]))])),
    map(([turns, invitations]) => ({
      active: turns.filter(({ group }) => !isGroupArchivedFor(group, playerId)),
      archived: turns.filter(({ group }) => isGroupArchivedFor(group, playerId)),
      invitations,
    })),
    catchError((error: unknown) => {
      console.error('Home cannot follow the groups', error);
      return EMPTY;
    }),
  );
}
