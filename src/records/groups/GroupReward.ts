import { type Boost, boostsFrom } from '../boosts';
import { integer, listOf, maybe, part, type RecordOf, shape, text, time, truth } from '../shape';

const amount = maybe(integer);

const powerupsShape = shape(
  Object.fromEntries(boostsFrom('bomb', 'hint').map((boost) => [boost, amount])) as Readonly<
    Record<Boost, typeof amount>
  >,
);

/** What a quest or race gives to one member. Absent amounts count as 0. */
export const groupRewardShape = shape({
  powerups: maybe(part(powerupsShape)),
  colors: maybe(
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

/** One member's own reward of a weekly race. */
export const raceRewardClaimShape = shape({ claimed: truth, data: part(groupRewardShape) });
export type RaceRewardClaim = RecordOf<typeof raceRewardClaimShape>;
