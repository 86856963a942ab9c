import { isEnoughFor, rankPlayers, tierOfRank } from '../../data/groups/goalRules';
import type { Tier } from '../../records/enumerations';
import type { Quest, WeeklyRace } from '../../records/groups/Quest';

/** A row of a ranking. */
export interface Contributor {
  readonly playerId: string;
  readonly points: number;
  /** Undefined if the player has too few points to be ranked. */
  readonly rank: number | undefined;
  readonly isTop: boolean;
  /** The reward for this rank. */
  readonly box: Tier | undefined;
  /** False if the player has left the group. */
  readonly isMember: boolean;
}

/** Includes members without points. */
function rankAll({ playerContribution }: Quest | WeeklyRace, memberIds: readonly string[], ownId: string) {
  const nothing = Object.fromEntries(memberIds.map((id) => [id, 0]));
  return rankPlayers({ playerContribution: { ...nothing, ...playerContribution } }, ownId);
}

export const questContributors = (
  quest: Quest,
  memberIds: readonly string[],
  ownId: string,
): readonly Contributor[] =>
  rankAll(quest, memberIds, ownId).map(({ playerId, points, rank }) => {
    const isRanked = isEnoughFor(quest, points);
    return {
      playerId,
      points,
      rank: isRanked ? rank : undefined,
      isTop: isRanked && rank === 1,
      box: undefined,
      isMember: true,
    };
  });

export const raceContributors = (
  race: WeeklyRace,
  memberIds: readonly string[],
  ownId: string,
): readonly Contributor[] =>
  rankAll(race, memberIds, ownId).map(({ playerId, points, rank }) => ({
    playerId,
    points,
    rank: race.isLocked || points < 1 ? undefined : rank,
    isTop: false,
    box: !race.isLocked && isEnoughFor(race, points) ? tierOfRank(rank) : undefined,
    isMember: memberIds.includes(playerId),
  }));
