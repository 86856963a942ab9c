import type { Tier } from '../../records/enumerations';
import type { Quest, WeeklyRace } from '../../records/groups/Quest';

/** What game and backend have to agree on about a group's quest and its weekly race. */

/** So many members unlock them. */
export const questMembers = 5;
export const raceMembers = 3;

/** So long rewards wait to be collected. */
export const rewardLifetime = 6 * 24 * 3_600_000;

export type Goal = Quest | WeeklyRace;
type Contributions = Pick<Goal, 'playerContribution'>;

export const isQuest = (goal: Goal): goal is Quest => 'questId' in goal;
/** "" where there is none. */
export const goalIdOf = (goal: Goal): string => (isQuest(goal) ? goal.questId : goal.raceId);

export interface RankedPlayer {
  readonly playerId: string;
  readonly points: number;
  /** Equal points share a rank, and the next ones take the next: 1, 1, 2. */
  readonly rank: number;
}

/** The most points first; among equals oneself, then by id. */
export function rankPlayers({ playerContribution }: Contributions, ownId = ''): readonly RankedPlayer[] {
  const sorted = Object.entries(playerContribution).sort(
    ([one, points], [other, others]) =>
      others - points || Number(other === ownId) - Number(one === ownId) || (one < other ? -1 : 1),
  );
  let rank = 0;
  return sorted.map(([playerId, points], place) => {
    if (points !== sorted[place - 1]?.[1]) rank += 1;
    return { playerId, points, rank };
  });
}

export const contributionOf = ({ playerContribution }: Contributions, playerId: string): number =>
  playerContribution[playerId] ?? 0;

/** Undefined without a point. */
export function racePosition(race: WeeklyRace, playerId: string): number | undefined {
  if (contributionOf(race, playerId) <= 0) return undefined;
  return rankPlayers(race).find((player) => player.playerId === playerId)?.rank;
}

/** Whoever has the most points, if anybody has one. */
export const raceLeaders = (race: WeeklyRace): readonly string[] =>
  rankPlayers(race)
    .filter(({ rank, points }) => rank === 1 && points > 0)
    .map(({ playerId }) => playerId);

export const isEnoughFor = (goal: Goal, points: number): boolean =>
  points >= (isQuest(goal) ? goal.minimumContribution : goal.rewardPoints);

/** The player's reward waits to be collected. */
export const hasUnclaimedReward = ({ result }: Goal, playerId: string): boolean =>
  result?.rewardedPlayers[playerId] === false;

/** Somebody's reward waits to be collected. */
export const hasOpenReward = ({ result }: Goal): boolean =>
  Object.values(result?.rewardedPlayers ?? {}).includes(false);

const raceTiers: readonly Tier[] = ['gold', 'silver', 'bronze'];

/** The metal of what a place in the race brings. */
export const tierOfRank = (rank: number | undefined): Tier => raceTiers[(rank ?? 0) - 1] ?? 'starter';

/** When the reward of a goal that is over can't be collected any more. */
export const rewardExpiry = (goal: Goal): number =>
  (isQuest(goal) && goal.result?.playerReward?.expireAt.toMillis()) ||
  goal.endTime.toMillis() + rewardLifetime;

/** The player's reward can be collected now. */
export const isClaimable = (goal: Goal, playerId: string, now: number): boolean =>
  hasUnclaimedReward(goal, playerId) && rewardExpiry(goal) > now;

/**
 * What the group's home shows of its latest quests or races, newest first: the oldest reward that the player can
 * still collect, else what is on now.
 */
export function goalToShow<Kind extends Goal>(
  goals: readonly Kind[],
  playerId: string,
  now: number,
): Kind | undefined {
  const open = goals.findLast((goal) => isClaimable(goal, playerId, now));
  return open ?? goals.find(({ isActive }) => isActive);
}

/** 0 to 1. */
export const questProgress = ({ questScore, goal }: Quest): number =>
  goal > 0 ? Math.min(1, Math.max(0, questScore / goal)) : 0;

/**
 * What a page about one goal shows: that goal as it stands now, to its end and after. One that was not reached gives
 * way to the next.
 */
export function followGoal<Kind extends Goal>(goals: readonly Kind[], held: Kind): Kind {
  const known = goals.find((goal) => goalIdOf(goal) === goalIdOf(held));
  const isLost = known !== undefined && isQuest(known) && known.result?.expired === true;
  if (goalIdOf(held) !== '' && !isLost) return known ?? held;
  return goals.find(({ isActive }) => isActive) ?? held;
}

export type GoalStep = 'complete' | 'new';

/**
 * What analytics learn when home finds a goal that is over, and once its reward is collected, that the next one has
 * taken its place. Both steps name the goal that is over.
 */
export function goalSteps(
  goals: readonly Goal[],
  playerId: string,
  now: number,
): ReadonlyArray<readonly [GoalStep, Goal]> {
  const ended = goals.find(({ result }) => result !== undefined);
  if (!ended) return [];
  const hasNext = goals.some(({ isActive }) => isActive) && !isClaimable(ended, playerId, now);
  return (['complete', ...(hasNext ? ['new' as const] : [])] as const).map((step) => [step, ended]);
}
