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
  /** Reward that each winning member gets. */
  playerReward: nullable(nested(groupRewardShape)),
  /** Members who get a reward; true once they have collected it. */
  rewardedPlayers: mapOf(boolean),
});

/** A score that the members of a group try to reach together. */
export const questShape = shape({
  questId: text,
  /** Points that a member needs to get the reward. */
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

/** Returns a quest that means "no quest": its id is "". */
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

/** A week's ranking of a group's members by the points that they earn. */
export const weeklyRaceShape = shape({
  raceId: text,
  /** Points that a member needs to get a reward. */
  rewardPoints: integer,
  isActive: boolean,
  isLocked: boolean,
  startTime: time,
  endTime: time,
  playerContribution: mapOf(integer),
  result: nullable(nested(weeklyRaceResultShape)),
});
export type WeeklyRace = RecordOf<typeof weeklyRaceShape>;

/** Returns a race that means "no race": its id is "". */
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

/** A group's current quest or race. Each has one document. */
export const presentGoalShape = shape({ groupId: text, goalId: text, dueAt: time });
