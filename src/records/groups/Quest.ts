import { Timestamp } from '../../backend/Timestamp';
import { tiers } from '../enumerations';
import { boolean, integer, mapOf, nested, nullable, oneOf, type RecordOf, shape, text, time } from '../shape';
import { groupRewardShape } from './GroupReward';

const questResultShape = shape({
  goalAchieved: boolean,
  expired: boolean,
  nextQuestId: nullable(text),
  nextQuestTier: nullable(oneOf(tiers)),
  canvasReward: nullable(nested(shape({ count: integer, drawings: integer }))),
  /** What each rewarded member gets. */
  playerReward: nullable(nested(groupRewardShape)),
  /** Who is rewarded; true once they have collected it. */
  rewardedPlayers: mapOf(boolean),
});

/** A score that a group tries to reach together. */
export const questShape = shape({
  questId: text,
  /** Points that a member needs for a share of the reward. */
  minimumContribution: integer,
  goal: integer,
  questScore: integer,
  isActive: boolean,
  questTier: oneOf(tiers),
  questSubTier: integer,
  endTime: time,
  startTime: time,
  playerContribution: mapOf(integer),
  result: nullable(nested(questResultShape)),
});
export type Quest = RecordOf<typeof questShape>;
export type QuestResult = RecordOf<typeof questResultShape>;

/** Stands for no quest: its id is "". */
export function defaultQuest(): Quest {
  const now = Timestamp.now();
  return {
    questId: '',
    minimumContribution: 0,
    goal: 0,
    questScore: 0,
    isActive: true,
    questTier: 'bronze',
    questSubTier: 0,
    endTime: now,
    startTime: now,
    playerContribution: {},
    result: undefined,
  };
}

const weeklyRaceResultShape = shape({ newRaceId: text, rewardedPlayers: mapOf(boolean) });

/** The members of a group, ranked by what they earn in a week. */
export const weeklyRaceShape = shape({
  raceId: text,
  /** Who has fewer points gets nothing. */
  rewardPoints: integer,
  isActive: boolean,
  isLocked: boolean,
  startTime: time,
  endTime: time,
  playerContribution: mapOf(integer),
  result: nullable(nested(weeklyRaceResultShape)),
});
export type WeeklyRace = RecordOf<typeof weeklyRaceShape>;

/** Stands for no race: its id is "". */
export function defaultWeeklyRace(): WeeklyRace {
  const now = Timestamp.now();
  return {
    raceId: '',
    rewardPoints: 2,
    isActive: true,
    isLocked: true,
    startTime: now,
    endTime: now,
    playerContribution: {},
    result: undefined,
  };
}

/** What a group plays for at the moment; there is one for its quest and one for its race. */
export const presentGoalShape = shape({ groupId: text, goalId: text, dueAt: time });
