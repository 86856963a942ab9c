import type { Observable } from 'rxjs';
import type { Goal } from '../../data/groups/goalRules';
import type { GroupReward } from '../../records/groups/GroupReward';
import type { InboxMessageOf } from '../../records/groups/InboxMessage';
import type { Quest, WeeklyRace } from '../../records/groups/Quest';
import { serviceKey } from '../Registry';

/** A reward that the player can collect, with the message that announced it. */
export interface ClaimableGroupReward {
  readonly message: InboxMessageOf<'questReward'> | InboxMessageOf<'weeklyRaceReward'>;
  readonly goal: Goal;
}

/** 'over': collected already, perhaps on another phone, or expired. 'failed': the player may try again. */
export type CollectOutcome = GroupReward | 'over' | 'failed';

/** Quests and races of groups. `data/groups/goalRules` evaluates them. */
export interface GroupGoals {
  /** Emits the latest quests, newest first. */
  questsStream(groupId: string): Observable<readonly Quest[]>;
  racesStream(groupId: string): Observable<readonly WeeklyRace[]>;
  /** Emits the rewards, newest first. */
  readonly claimableRewards: Observable<readonly ClaimableGroupReward[]>;
  /** Returns the player's reward for the goal, or undefined if there is none. Fails if it can't be read. */
  fetchReward(groupId: string, goal: Goal): Promise<GroupReward | undefined>;
  /** Marks the reward as collected and adds it to the player's inventory, both or neither, exactly once. */
  collectReward(groupId: string, goal: Goal): Promise<CollectOutcome>;
}
export const GroupGoals = serviceKey<GroupGoals>('GroupGoals');
