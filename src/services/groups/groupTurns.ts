import { auditTime, combineLatest, map, type Observable, of, startWith, switchMap } from 'rxjs';
import { groupTurnStatus } from '../../data/groups/groupTurnStatus';
import type { Group } from '../../records/groups/Group';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';

export interface GroupTurn {
  readonly group: Group;
  /** What waits for the player there; nothing while it is unknown. */
  readonly turn: ReturnType<typeof groupTurnStatus>;
}

/** The player's groups: those with something to do first, of each the one that changed last. */
export function groupTurns(): Observable<readonly GroupTurn[]> {
  const { playerId } = service(OwnPlayer);
  const turnIn = (group: Group): Observable<GroupTurn> =>
    service(GroupPlayService)
      .slotsStream(group.id)
      .pipe(
        map((slots) => groupTurnStatus(slots, playerId)),
        startWith(undefined),
        map((turn) => ({ group, turn })),
      );
  return service(GroupsService).playerGroups.pipe(
    switchMap((groups) => (groups.length > 0 ? combineLatest(groups.map(turnIn)) : of([]))),
    // All canvases arrive nearly at once.
    auditTime(50),
    map((turns) =>
      [...turns].sort(
        (one, other) =>
          Number(other.turn !== undefined) - Number(one.turn !== undefined) ||
          other.group.updatedAt.compare(one.group.updatedAt),
      ),
    ),
  );
}
