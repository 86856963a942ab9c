import type { Observable } from 'rxjs';
import type { Group } from '../../records/groups/Group';
import { serviceKey } from '../Registry';

/** Public groups that the player isn't in. */
export interface GroupFinder {
  /** The latest list first, once there is one. */
  readonly recommendedGroups: Observable<readonly Group[]>;
  refreshRecommendedGroups(): Promise<void>;
  /** By the beginnings of the words in their names. Fails when nobody answers. */
  searchGroups(name: string): Promise<readonly Group[]>;
}
export const GroupFinder = serviceKey<GroupFinder>('GroupFinder');
