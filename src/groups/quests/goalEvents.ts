import { firstValueFrom } from 'rxjs';
import { nowMillis } from '../../backend/clock';
import type { WriteValue } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { type Goal, goalIdOf, hasUnclaimedReward, isQuest, racePosition } from '../../data/groups/goalRules';
import { isGroupMember } from '../../data/groups/membershipRules';
import type { Group } from '../../records/groups/Group';
import { type GroupReward, groupRewardShape, raceRewardClaimShape } from '../../records/groups/GroupReward';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GroupGoals } from '../../registry/contracts/GroupGoals';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { hour } from '../../state/durations';

/** Analytics events, each for quests and for races. */
const events = {
  new: [TrackingEvent.newQuest, TrackingEvent.newWeeklyRace],
  update: [TrackingEvent.questUpdate, TrackingEvent.weeklyRaceUpdate],
  complete: [TrackingEvent.questComplete, TrackingEvent.weeklyRaceComplete],
  reward: [TrackingEvent.questCollectReward, TrackingEvent.weeklyRaceCollectReward],
} as const;

/** Formats maps as the reports expect them: {coins: 15, xp: null}. */
function mapText(value: WriteValue): string {
  if (value instanceof Timestamp) {
    return `Timestamp(seconds=${value.seconds}, nanoseconds=${value.nanoseconds})`;
  }
  if (Array.isArray(value)) return `[${value.map(mapText).join(', ')}]`;
  if (typeof value !== 'object' || value === null) return String(value);
  const entries = Object.entries(value).map(([key, part]) => `${key}: ${mapText(part as WriteValue)}`);
  return `{${entries.join(', ')}}`;
}

type Step = keyof typeof events;

/** The end of a race reports with its reward whether the player has collected it. */
function rewardText(step: Step, goal: Goal, reward: GroupReward): string {
  if (step === 'reward' || isQuest(goal)) return mapText(groupRewardShape.write(reward));
  const claimed = !hasUnclaimedReward(goal, service(OwnPlayer).playerId);
  return mapText(raceRewardClaimShape.write({ claimed, data: reward }));
}

export async function logGoal(step: Step, group: Group, goal: Goal, known?: GroupReward): Promise<void> {
  const reward =
    known ?? (step === 'complete' ? await service(GroupGoals).fetchReward(group.id, goal) : undefined);
  const { playerId } = service(OwnPlayer);
  // A reward can also be collected after leaving the group.
  const isMember = isGroupMember(group, playerId);
  const slots = isMember
    ? await firstValueFrom(service(GroupPlayService).slotsStream(group.id), { defaultValue: [] })
    : [];
  const [start, end] = [goal.startTime.toMillis(), goal.endTime.toMillis()];
  const isUpdate = step === 'update';
  const isQuestOver = step === 'complete' && isQuest(goal);
  service(AppAnalytics).logEvent(events[step][isQuest(goal) ? 0 : 1], {
    group_id: group.id,
    [isQuest(goal) ? 'quest_id' : 'weekly_race_id']: goalIdOf(goal),
    ...(isQuest(goal) && { goal: goal.goal, chest_type: goal.questTier }),
    ...((step === 'new' || isUpdate || isQuestOver) && { total_duration: Math.floor((end - start) / hour) }),
    ...((isUpdate || isQuestOver) && { duration_left: Math.trunc((end - nowMillis()) / hour) }),
    ...(isMember && { num_of_players: group.memberIds.length }),
    slots: slots.length,
    ...(isMember && { streak: group.currentStreak, max_streak: group.maxStreak, type: group.type }),
    ...(isUpdate && { progress_delta: (nowMillis() - start) / Math.max(1, end - start) }),
    ...(!isQuest(goal) && step !== 'new' && { position: racePosition(goal, playerId) ?? -1 }),
    ...((step === 'reward' || step === 'complete') && {
      reward: reward ? rewardText(step, goal, reward) : null,
    }),
  });
}
