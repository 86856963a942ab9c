import {
  auditTime,
  catchError,
  combineLatest,
  map,
  type Observable,
  of,
  ReplaySubject,
  shareReplay,
  switchMap,
  takeUntil,
} from 'rxjs';
import { groupTurnStatus } from '../../data/groups/groupTurnStatus';
import type { Group } from '../../records/groups/Group';
import type { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import type { GroupsService } from '../../registry/contracts/GroupsService';
import type { GroupTurn, GroupTurns } from '../../registry/contracts/GroupTurns';

interface LiveGroupTurnsNeeds {
  readonly playerId: string;
  readonly groups: Pick<GroupsService, 'playerGroups'>;
  readonly play: Pick<GroupPlayService, 'slotsStream'>;
}

/** Follows the turns from the first subscription until the player signs out. */
export class LiveGroupTurns implements GroupTurns {
  private readonly closed = new ReplaySubject<void>(1);
  readonly all: Observable<readonly GroupTurn[]>;

  constructor({ playerId, groups, play }: LiveGroupTurnsNeeds) {
    const turnIn = (group: Group): Observable<GroupTurn> =>
      play.slotsStream(group.id).pipe(
        // The other groups stay on the list if the canvases of one can't be read.
        catchError(() => of([])),
        map((slots) => ({ group, ...groupTurnStatus(group, slots, playerId) })),
      );
    this.all = groups.playerGroups.pipe(
      switchMap((own) => (own.length > 0 ? combineLatest(own.map(turnIn)) : of([]))),
      // Canvases arrive one by one, but nearly at once: they are emitted together.
      auditTime(50),
      map((turns) =>
        [...turns].sort(
          (one, other) =>
            Number(other.turn !== undefined) - Number(one.turn !== undefined) ||
            other.lastActivity.compare(one.lastActivity),
        ),
      ),
      takeUntil(this.closed),
      shareReplay(1),
    );
  }

  close(): void {
    this.closed.next();
  }
}
