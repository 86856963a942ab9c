import { type Boost, boostsFrom } from '../boosts';
import { boolean, integer, listOf, nested, nullable, type RecordOf, shape, text, time } from '../shape';

const amount = nullable(integer);

const powerupsShape = shape(
  Object.fromEntries(boostsFrom('bomb', 'hint').map((boost) => [boost, amount])) as Readonly<
    Record<Boost, typeof amount>
  >,
);

/** Reward of a quest or race for one member. Missing amounts count as 0. */
export const groupRewardShape = shape({
  powerups: nullable(nested(powerupsShape)),
  colors: nullable(
    listOf(
      shape({
        name: text,
        /** 32-bit ARGB. */
        code: integer,
        drawings: integer,
      }),
    ),
  ),
  xp: amount,
  coins: amount,
  expireAt: time,
});
export type GroupReward = RecordOf<typeof groupRewardShape>;

/** One member's reward of a weekly race. */
export const raceRewardClaimShape = shape({ claimed: boolean, data: nested(groupRewardShape) });
export type RaceRewardClaim = RecordOf<typeof raceRewardClaimShape>;
