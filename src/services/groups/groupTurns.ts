import { auditTime, combineLatest, map, type Observable, of, startWith, switchMap } from 'rxjs';
import { type GroupTurnStatus, groupTurnStatus } from '../../data/groups/groupTurnStatus';
import type { Group } from '../../records/groups/Group';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';

export interface GroupTurn extends GroupTurnStatus {
  readonly group: Group;
}

/** Emits the player's groups: those where the player can do something first, then by their last activity. */
export function groupTurns(): Observable<readonly GroupTurn[]> {
  const { playerId } = service(OwnPlayer);
  const turnIn = (group: Group): Observable<GroupTurn> =>
    service(GroupPlayService)
      .slotsStream(group.id)
      .pipe(
        startWith([]),
        map((slots) => ({ group, ...groupTurnStatus(group, slots, playerId) })),
      );
  return service(GroupsService).playerGroups.pipe(
    switchMap((groups) => (groups.length > 0 ? combineLatest(groups.map(turnIn)) : of([]))),
    // Canvases arrive one by one, but nearly at once: they are emitted together.
    auditTime(50),
    map((turns) =>
      [...turns].sort(
        (one, other) =>
          Number(other.turn !== undefined) - Number(one.turn !== undefined) ||
          other.lastActivity.compare(one.lastActivity),
      ),
    ),
  );
}
