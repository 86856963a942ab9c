import type { GroupReward } from '../../records/groups/GroupReward';
import { powerupCounts } from '../../records/PowerupCounts';
import { emptyReward, type RewardContents } from '../../records/RewardContents';

/** A group's reward as any other; `shares` of them together are what the whole group gets. */
export function contentsOf(
  { coins, xp, powerups, colors }: Omit<GroupReward, 'expireAt'>,
  shares = 1,
): RewardContents {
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
