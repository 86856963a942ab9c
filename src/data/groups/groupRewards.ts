import type { GroupReward } from '../../records/groups/GroupReward';
import { powerupCounts } from '../../records/PowerupCounts';
import { emptyReward, type RewardContents } from '../../records/RewardContents';

/** Converts a group's reward to the common format. `shares` multiplies it, for the sum that the whole group gets. */
export function contentsOf(
  { coins, xp, powerups, colors, ...others }: Omit<GroupReward, 'expireAt'>,
  shares = 1,
): RewardContents {
  // A new part of these rewards doesn't compile until it is converted, and so paid.
  others satisfies Record<string, never>;
  const times = (count: number | undefined) => (count ?? 0) * shares;
  return {
    ...emptyReward,
    coin: times(coins),
    ...powerupCounts((boost) => times(powerups?.[boost])),
    xp: times(xp),
    colorPack: colors?.[0] && {
      drawings: times(colors[0].drawings),
      packName: '',
      colors: colors.map(({ code }) => code),
    },
  };
}

/** Returns what a member receives. A tile shows one number of drawings for all colours, but each may have its own. */
export const paidContentsOf = (reward: GroupReward): RewardContents => ({
  ...contentsOf(reward),
  colorPack: undefined,
  colors: (reward.colors ?? []).map(({ code, drawings }) => ({ color: code, count: drawings })),
});
