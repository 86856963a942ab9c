import palette from '../../assets/data/colors.json' with { type: 'json' };
import { Timestamp } from '../../src/backend/Timestamp';
import { rewardLifetime } from '../../src/data/groups/goalRules';
import type { Boost } from '../../src/records/boosts';
import type { Tier } from '../../src/records/enumerations';
import type { GroupReward } from '../../src/records/groups/GroupReward';
import type { Quest } from '../../src/records/groups/Quest';
import { day, week } from '../../src/state/durations';

/** Goals and rewards of groups. They favour groups that play on most days; the numbers come from simulations. */

type ColorName = keyof typeof palette;

interface Prize extends Readonly<Partial<Record<Boost, number>>> {
  readonly coins: number;
  readonly xp?: number;
  readonly colors?: readonly ColorName[];
}

interface QuestLevel {
  readonly tier: Tier;
  readonly subTier: number;
  /** Points per active member, which make up the goal. */
  readonly each: number;
  readonly minimum: number;
  readonly days: number;
  readonly prize: Prize;
  readonly canvases?: number;
}

const [hint, bomb, bullseye] = [1, 1, 1];

const questLevels: readonly QuestLevel[] = [
  { tier: 'bronze', subTier: 1, each: 50, minimum: 10, days: 3, prize: { coins: 15, xp: 20 } },
  { tier: 'bronze', subTier: 2, each: 55, minimum: 10, days: 3, prize: { coins: 15, hint, xp: 20 } },
  { tier: 'bronze', subTier: 3, each: 60, minimum: 10, days: 3, prize: { coins: 15, bomb, xp: 20 } },
  { tier: 'silver', subTier: 1, each: 105, minimum: 20, days: 5, prize: { coins: 30, hint, xp: 50 } },
  { tier: 'silver', subTier: 2, each: 115, minimum: 20, days: 5, prize: { coins: 30, bomb, xp: 50 } },
  {
    tier: 'gold',
    subTier: 1,
    each: 210,
    minimum: 40,
    days: 8,
    prize: { coins: 50, hint, xp: 100, colors: ['Gold', 'Ruby', 'Emerald'] },
    canvases: 1,
  },
  {
    tier: 'gold',
    subTier: 2,
    each: 230,
    minimum: 40,
    days: 8,
    prize: { coins: 50, bomb, xp: 100, colors: ['Gold', 'Sapphire', 'Copper'] },
    canvases: 1,
  },
  {
    tier: 'starter',
    subTier: 1,
    each: 300,
    minimum: 60,
    days: 11,
    prize: { coins: 70, hint, bomb, xp: 150, colors: ['Laser', 'Slime', 'Electric', 'Disco'] },
    canvases: 1,
  },
  {
    tier: 'platinum',
    subTier: 1,
    each: 390,
    minimum: 80,
    days: 14,
    prize: {
      coins: 100,
      hint,
      bomb,
      bullseye,
      xp: 200,
      colors: ['Aurora', 'Polar', 'Solstice', 'Comet', 'Glow'],
    },
    canvases: 2,
  },
];

/** Level that follows the highest one, so that shorter quests come again. */
const afterTheLast = questLevels.findIndex(({ tier }) => tier === 'silver');
const minMembers = 3;
const colorDrawings = 5;
const wonCanvasDrawings = 20;

const later = (time: Timestamp, by: number) => Timestamp.fromMillis(time.toMillis() + by);

const levelOf = ({ questTier, questSubTier }: Pick<Quest, 'questTier' | 'questSubTier'>): number =>
  Math.max(
    0,
    questLevels.findIndex(({ tier, subTier }) => tier === questTier && subTier === questSubTier),
  );

/** Returns the next quest's level: one up after a success, one down after a failure. */
function levelAfter(last: Quest | undefined): QuestLevel {
  if (!last) return questLevels[0]!;
  const level = levelOf(last);
  return last.result?.goalAchieved
    ? (questLevels[level + 1] ?? questLevels[afterTheLast]!)
    : questLevels[Math.max(0, level - 1)]!;
}

/** @param members Number of active members. */
export function questAfter(last: Quest | undefined, questId: string, members: number, now: Timestamp): Quest {
  const level = levelAfter(last);
  const { tier, subTier, each, minimum, days } = level;
  const usual = Math.round((each * Math.max(minMembers, members)) / 10) * 10;
  // Groups whose members mostly play elsewhere would lose even the easiest quest each time.
  const isTooHard = level === questLevels[0] && last?.result?.expired;
  const reached = isTooHard ? Math.floor(last.questScore / 10) * 10 : usual;
  return {
    questId,
    minimumContribution: minimum,
    goal: Math.min(usual, Math.max(minMembers * minimum, reached)),
    questScore: 0,
    isActive: true,
    questTier: tier,
    questSubTier: subTier,
    startTime: now,
    endTime: later(now, days * day),
    playerContribution: {},
    result: undefined,
  };
}

export function questRewards(quest: Quest, now: Timestamp) {
  const { prize, canvases = 0 } = questLevels[levelOf(quest)]!;
  return {
    playerReward: rewardOf(prize, now),
    canvasReward: canvases > 0 ? { count: canvases, drawings: wonCanvasDrawings } : undefined,
  };
}

/** Points that a player needs in a week to get a reward. */
export const racePoints = 40;
const podium: readonly Prize[] = [
  { coins: 60, hint, bullseye },
  { coins: 45, hint },
  { coins: 35, bomb },
];
const takingPart: Prize = { coins: 20 };

/** @param runners Number of players with enough points for a reward. */
export const raceReward = (rank: number, runners: number, now: Timestamp): GroupReward =>
  rewardOf(racePrize(rank, runners), now);

/**
 * With fewer runners than places only the winner of two gets more than the smallest prize. First places in groups where
 * nobody else plays would pay more than playing does.
 */
function racePrize(rank: number, runners: number): Prize {
  const places = runners >= podium.length ? podium : runners === 2 ? podium.slice(-1) : [];
  return places[rank - 1] ?? takingPart;
}

function rewardOf({ coins, xp, colors, ...boosts }: Prize, now: Timestamp): GroupReward {
  return {
    powerups: Object.keys(boosts).length > 0 ? (boosts as GroupReward['powerups']) : undefined,
    colors: colors?.map((name) => ({ name, code: palette[name].code, drawings: colorDrawings })),
    xp,
    coins,
    expireAt: later(now, rewardLifetime),
  };
}

/** 1 January 1970 was a Thursday. */
const firstMonday = 4 * day;

/** Returns when the race ends: at midnight before Monday (UTC). */
export const endOfWeek = (now: number): number =>
  firstMonday + (Math.floor((now - firstMonday) / week) + 1) * week;
