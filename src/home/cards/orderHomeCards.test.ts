import { expect, test } from 'vitest';
import type { ActivityCohort, RetentionCohort } from '../../records/enumerations';
import { unknownCohort } from '../../records/PlayerCohort';
import type { HomeCard } from './HomeCard';
import { orderHomeCards, piles, type UsablePile } from './orderHomeCards';

/** Cards named after their source: "turn 2" is the second one of the pile "turn". */
const full = Object.fromEntries(
  piles.map((pile) => [pile, [1, 2, 3, 4].map((place) => `${pile} ${place}` as unknown as HomeCard)]),
);
const named = (...cards: string[]) => cards as unknown as HomeCard[];
const cohort = (retention: RetentionCohort, activity: ActivityCohort) => ({
  ...unknownCohort,
  retention,
  activity,
});

test.each([
  [cohort('newPlayer', 'low'), ['randomMatch 1', 'discoverGroup 1', 'newEvent 1', 'opponent 1']],
  [cohort('newPlayer', 'medium'), ['newEvent 1', 'turn 1', 'groupTurn 1', 'randomMatch 1']],
  [cohort('current', 'medium'), ['newEvent 1', 'turn 1', 'groupTurn 1', 'startedEvent 1', 'facebook 1']],
  [
    cohort('lapsed', 'low'),
    ['newEvent 1', 'turn 1', 'groupTurn 1', 'startedEvent 1', 'opponent 1', 'turn 2'],
  ],
])('%o', (player, first) => {
  const cards = orderHomeCards(full, player);
  expect(cards.slice(0, first.length)).toEqual(first);
  expect(new Set(cards).size).toBe(cards.length);
});

test('used cards come last, but a used group card disappears', () => {
  const used = new Set<UsablePile>(['invite', 'randomMatch', 'group']);
  const cards = orderHomeCards(full, unknownCohort, used);
  expect(cards.slice(-2)).toEqual(['randomMatch 1', 'invite 1']);
  expect(cards).not.toContain('group 1');
  expect(orderHomeCards({ invite: named('invite 1') }, unknownCohort, used)).toEqual(['invite 1']);
});
