import type { Observable } from 'rxjs';
import type { Group } from '../../records/groups/Group';
import { serviceKey } from '../Registry';

/** Public groups that the player isn't in. */
export interface GroupFinder {
  /** Emits the current list as soon as it is loaded, then every change. */
  readonly recommendedGroups: Observable<readonly Group[]>;
  refreshRecommendedGroups(): Promise<void>;
  /** Finds groups by the beginnings of the words in their names. Fails if the backend can't be reached. */
  searchGroups(name: string): Promise<readonly Group[]>;
}
export const GroupFinder = serviceKey<GroupFinder>('GroupFinder');
