import { type Boost, boosts, boostsFrom } from './boosts';
import { addedChanges, type InventoryChange, ownedColorShape } from './PlayerInventory';
import { noPowerups } from './PowerupCounts';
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

/** Describes how one kind of reward is stored, shown and added to the inventory. */
interface RewardKind<Value> extends Field<Value, unknown> {
  /** Set for kinds that show as a picture with a number. Colours have views of their own. */
  readonly item?: RewardLook;
  /** Returns the change that the reward makes to the inventory. */
  purse(value: Value): InventoryChange;
}

interface RewardLook {
  readonly picture: 'coin_stack_small' | 'xp_icn' | `shop_${Boost}_icn_large`;
  readonly name: string;
}

const kind = <Value>(reward: RewardKind<Value>): RewardKind<Value> => reward;

/** Colours that are given together. */
const colorPackShape = shape({
  /** Number of drawings for each of the colours. */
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
    purse: (count) => ({ powerups: { ...noPowerups, [boost]: count } }),
  });

const boostKinds = Object.fromEntries(
  boostsFrom('bomb', 'hint').map((boost) => [boost, boostKind(boost)]),
) as Readonly<Record<Boost, RewardKind<number>>>;

/** All kinds of rewards by their stored names, in the order in which they are shown. Add a new kind here. */
const rewardKinds = {
  coin: kind({
    ...integer,
    item: { picture: 'coin_stack_small', name: 'coins' },
    purse: (coins) => ({ coins }),
  }),
  ...boostKinds,
  /** Experience, which counts towards the next level. */
  xp: kind({ ...withDefault(integer, 0), item: { picture: 'xp_icn', name: 'XP' }, purse: () => ({}) }),
  colorPack: kind({
    ...nullable(nested(colorPackShape)),
    purse: (pack) => ({ colors: pack?.colors.map((color) => ({ color, count: pack.drawings })) }),
  }),
  colors: kind({
    ...withDefault(listOf(ownedColorShape), []),
    purse: (colors) => ({ colors }),
  }),
};

/** Events have always stored these two fields as null. */
const none: Field<undefined, null> = { read: () => undefined, write: () => null };

/** Rewards of events and groups. Only levels give titles and badges. */
const rewardShape = shape({ ...rewardKinds, badge: none, title: none });
export type RewardContents = RecordOf<typeof rewardShape>;
export const { read: readRewardContents, write: rewardContentsToJson } = rewardShape;
export const emptyReward = readRewardContents({ coin: 0 });

/** Reward for completing a level. */
export const levelPrizeShape = shape({ ...rewardKinds, badge: nullable(text), title: nullable(text) });
export type LevelPrize = RecordOf<typeof levelPrizeShape>;

type PaidReward = Omit<LevelPrize, 'badge' | 'title'>;

const entries = Object.entries(rewardKinds) as [keyof PaidReward, RewardKind<unknown>][];

export interface RewardItem extends RewardLook {
  readonly count: number;
}

/** Returns the parts of a reward that show as a picture with a number. */
export const rewardItems = (reward: PaidReward): RewardItem[] =>
  entries.flatMap(([name, { item }]) => {
    const count = Number(reward[name]);
    return item && count > 0 ? [{ ...item, count }] : [];
  });

/** Returns the sum of the changes that rewards make to the inventory. */
export const purseOf = (rewards: readonly PaidReward[]): InventoryChange =>
  rewards
    .flatMap((reward) => entries.map(([name, { purse }]) => purse(reward[name])))
    .reduce<InventoryChange>(addedChanges, {});
