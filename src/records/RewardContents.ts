import { type Boost, boosts, boostsFrom } from './boosts';
import { type OwnedColor, ownedColorShape } from './PlayerInventory';
import { addPowerups, noPowerups, type PowerupCounts } from './PowerupCounts';
import {
  type Field,
  integer,
  integers,
  listOf,
  nested,
  nullable,
  type RecordOf,
  shape,
  text,
  withDefault,
} from './shape';

/** What a player gets. Coins, boosts and colours go into the purse, the rest to the player's progress. */
export interface RewardGain {
  readonly coins: number;
  readonly powerups: PowerupCounts;
  readonly colors: readonly OwnedColor[];
  readonly xp: number;
  readonly badges: readonly string[];
  readonly titles: readonly string[];
}

/** How one kind of reward is stored, shown and granted. */
interface RewardKind<Value> extends Field<Value, unknown> {
  /** For kinds that are counted; badges and colours have views of their own. */
  readonly item?: RewardLook;
  gain(value: Value): Partial<RewardGain>;
}

interface RewardLook {
  readonly picture: 'coin_stack_small' | 'xp_icn' | `shop_${Boost}_icn_large`;
  readonly name: string;
}

const kind = <Value>(reward: RewardKind<Value>): RewardKind<Value> => reward;

/** Colours that are granted together. */
const colorPackShape = shape({
  /** For each of its colours. */
  drawings: integer,
  packName: text,
  /** 32-bit ARGB. */
  colors: integers,
});
export type RewardColorPack = RecordOf<typeof colorPackShape>;

const boostKind = (boost: Boost) =>
  kind({
    ...withDefault(integer, 0),
    item: { picture: `shop_${boost}_icn_large`, name: boosts[boost].plural },
    gain: (count) => ({ powerups: { ...noPowerups, [boost]: count } }),
  });

const boostKinds = Object.fromEntries(
  boostsFrom('bomb', 'hint').map((boost) => [boost, boostKind(boost)]),
) as Readonly<Record<Boost, RewardKind<number>>>;

/** By their stored keys, in the order in which they are shown. A further kind of reward is one entry here. */
const rewardKinds = {
  coin: kind({
    ...integer,
    item: { picture: 'coin_stack_small', name: 'coins' },
    gain: (coins) => ({ coins }),
  }),
  ...boostKinds,
  xp: kind({ ...withDefault(integer, 0), item: { picture: 'xp_icn', name: 'XP' }, gain: (xp) => ({ xp }) }),
  colorPack: kind({
    ...nullable(nested(colorPackShape)),
    gain: (pack) => ({ colors: pack?.colors.map((color) => ({ color, count: pack.drawings })) }),
  }),
  colors: kind({
    ...withDefault(listOf(ownedColorShape), []),
    gain: (colors) => ({ colors }),
  }),
  badge: kind({ ...nullable(text), gain: (badge) => ({ badges: badge ? [badge] : [] }) }),
  title: kind({ ...nullable(text), gain: (title) => ({ titles: title ? [title] : [] }) }),
};

const rewardShape = shape(rewardKinds);
export type RewardContents = RecordOf<typeof rewardShape>;

export const { read: readRewardContents, write: rewardContentsToJson } = rewardShape;
export const emptyReward = readRewardContents({ coin: 0 });

const entries = Object.entries(rewardKinds) as [keyof RewardContents, RewardKind<unknown>][];

export interface RewardItem extends RewardLook {
  readonly count: number;
}

/** What there is to count in a reward, as pictures with numbers. */
export const rewardItems = (reward: RewardContents): RewardItem[] =>
  entries.flatMap(([name, { item }]) => {
    const count = Number(reward[name]);
    return item && count > 0 ? [{ ...item, count }] : [];
  });

const noGain: RewardGain = { coins: 0, powerups: noPowerups, colors: [], xp: 0, badges: [], titles: [] };

const addGains = (
  sum: RewardGain,
  { coins = 0, powerups = noPowerups, colors = [], xp = 0, badges = [], titles = [] }: Partial<RewardGain>,
): RewardGain => ({
  coins: sum.coins + coins,
  powerups: addPowerups(sum.powerups, powerups),
  colors: [...sum.colors, ...colors],
  xp: sum.xp + xp,
  badges: [...sum.badges, ...badges],
  titles: [...sum.titles, ...titles],
});

/** All that a reward brings, added up. */
export const rewardGain = (reward: RewardContents): RewardGain =>
  entries.map(([name, { gain }]) => gain(reward[name])).reduce<RewardGain>(addGains, noGain);

/** What is counted in several rewards, and their colours, to be granted as one. */
export function joinedRewards(rewards: readonly RewardContents[]): RewardContents {
  const { coins, powerups, colors, xp } = rewards.map(rewardGain).reduce(addGains, noGain);
  return { ...emptyReward, coin: coins, ...powerups, colors, xp };
}
