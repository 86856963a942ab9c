import type { Observable } from 'rxjs';
import type { Goal } from '../../data/groups/goalRules';
import type { GroupReward } from '../../records/groups/GroupReward';
import type { InboxMessageOf } from '../../records/groups/InboxMessage';
import type { Quest, WeeklyRace } from '../../records/groups/Quest';
import { serviceKey } from '../Registry';

/** A reward that waits for the player, with the message that told so. */
export interface ClaimableGroupReward {
  readonly message: InboxMessageOf<'questReward'> | InboxMessageOf<'weeklyRaceReward'>;
  readonly goal: Goal;
}

/** 'over': collected already, on another phone too, or past its time. 'failed': it may be tried again. */
export type CollectOutcome = GroupReward | 'over' | 'failed';

/** What groups play for; `data/groups/goalRules` tells how that is read. */
export interface GroupGoals {
  /** The latest ones, the newest first. */
  questsStream(groupId: string): Observable<readonly Quest[]>;
  racesStream(groupId: string): Observable<readonly WeeklyRace[]>;
  /** The newest first. */
  readonly claimableRewards: Observable<readonly ClaimableGroupReward[]>;
  /** What the goal has brought the player; undefined for nothing. Fails when it can't be read. */
  fetchReward(groupId: string, goal: Goal): Promise<GroupReward | undefined>;
  /** Marks the reward as collected and puts it into the player's inventory: both or neither, once. */
  collectReward(groupId: string, goal: Goal): Promise<CollectOutcome>;
}
export const GroupGoals = serviceKey<GroupGoals>('GroupGoals');
