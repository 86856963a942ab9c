import type { Tier } from '../../records/enumerations';
import { defaultQuest, type Quest, type WeeklyRace } from '../../records/groups/Quest';
import { day } from '../../state/durations';

/** Rules of a group's quest and weekly race, shared by game and backend. */

/** Number of members that a group needs for quests, and for races. */
export const questMembers = 5;
export const raceMembers = 3;

/** Milliseconds in which a reward can be collected. */
export const rewardLifetime = 6 * day;

export type Goal = Quest | WeeklyRace;
type Contributions = Pick<Goal, 'playerContribution'>;

export const isQuest = (goal: Goal): goal is Quest => 'questId' in goal;
/** "" for the empty goal. */
export const goalIdOf = (goal: Goal): string => (isQuest(goal) ? goal.questId : goal.raceId);

export interface RankedPlayer {
  readonly playerId: string;
  readonly points: number;
  /** Players with equal points share a rank, and the next rank follows without a gap: 1, 1, 2. */
  readonly rank: number;
}

/** Sorts by points, highest first. Among equals, `ownId` comes first. */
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

/** Returns the player's points in the race that is running; 0 if none is. */
export function racePointsOf(races: readonly WeeklyRace[], playerId: string): number {
  const race = races.find(({ isActive }) => isActive);
  return race ? contributionOf(race, playerId) : 0;
}

/** Returns the player's rank; undefined without points. */
export function racePosition(race: WeeklyRace, playerId: string): number | undefined {
  if (contributionOf(race, playerId) <= 0) return undefined;
  return rankPlayers(race).find((player) => player.playerId === playerId)?.rank;
}

/** Returns the players with the most points; none if nobody has any. */
export const raceLeaders = (race: WeeklyRace): readonly string[] =>
  rankPlayers(race)
    .filter(({ rank, points }) => rank === 1 && points > 0)
    .map(({ playerId }) => playerId);

export const isEnoughFor = (goal: Goal, points: number): boolean =>
  points >= (isQuest(goal) ? goal.minimumContribution : goal.rewardPoints);

/** True if the player hasn't collected the reward yet. */
export const hasUnclaimedReward = ({ result }: Goal, playerId: string): boolean =>
  result?.rewardedPlayers[playerId] === false;

/** True if any player hasn't collected the reward yet. */
export const hasOpenReward = ({ result }: Goal): boolean =>
  Object.values(result?.rewardedPlayers ?? {}).includes(false);

const raceTiers: readonly Tier[] = ['gold', 'silver', 'bronze'];

/** Returns the tier of the reward for a rank in the race. */
export const tierOfRank = (rank: number | undefined): Tier => raceTiers[(rank ?? 0) - 1] ?? 'starter';

/** Returns until when the reward of a goal can be collected, in milliseconds since 1970. */
export const rewardExpiry = (goal: Goal): number =>
  (isQuest(goal) && goal.result?.playerReward?.expireAt.toMillis()) ||
  goal.endTime.toMillis() + rewardLifetime;

/** True if the player can collect the reward now. */
export const isClaimable = (goal: Goal, playerId: string, now: number): boolean =>
  hasUnclaimedReward(goal, playerId) && rewardExpiry(goal) > now;

/**
 * Returns the quest or race for the group's home: the oldest one with a reward that the player can still collect, or
 * else the current one. `goals` are sorted newest first.
 */
export function goalToShow<Kind extends Goal>(
  goals: readonly Kind[],
  playerId: string,
  now: number,
): Kind | undefined {
  const open = goals.findLast((goal) => isClaimable(goal, playerId, now));
  return open ?? goals.find(({ isActive }) => isActive);
}

/** Returns the completed part, 0 to 1. */
export const questProgress = ({ questScore, goal }: Quest): number =>
  goal > 0 ? Math.min(1, Math.max(0, questScore / goal)) : 0;

/**
 * Returns the latest state of the goal that a page shows, even after its end. A quest that wasn't reached is replaced
 * by the next one, or by none if the group has become too small.
 */
export function followGoal<Kind extends Goal>(goals: readonly Kind[], held: Kind): Kind {
  const known = goals.find((goal) => goalIdOf(goal) === goalIdOf(held));
  const isLost = known !== undefined && isQuest(known) && known.result?.expired === true;
  if (goalIdOf(held) !== '' && !isLost) return known ?? held;
  return goals.find(({ isActive }) => isActive) ?? (isLost ? (defaultQuest() as Kind) : held);
}

export type GoalStep = 'complete' | 'new';

/**
 * Returns the analytics events for a goal that has ended: `complete`, and `new` once its reward is collected and the
 * next goal has started. Both contain the ended goal.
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
