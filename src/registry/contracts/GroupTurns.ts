import type { Observable } from 'rxjs';
import type { GroupTurnStatus } from '../../data/groups/groupTurnStatus';
import type { Group } from '../../records/groups/Group';
import { serviceKey } from '../Registry';

export interface GroupTurn extends GroupTurnStatus {
  readonly group: Group;
}

/** Whose turn it is in each of the player's groups. */
export interface GroupTurns {
  /**
   * Emits the groups, those where the player can do something first, then by their last activity. Once loaded, new
   * subscribers get them at once.
   */
  readonly all: Observable<readonly GroupTurn[]>;
}
export const GroupTurns = serviceKey<GroupTurns>('GroupTurns');
