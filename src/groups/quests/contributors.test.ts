import { expect, test } from 'vitest';
import { defaultQuest, defaultWeeklyRace } from '../../records/groups/Quest';
import { questContributors, raceContributors } from './contributors';

const me = 'me';
const members = [me, 'ada', 'bob', 'eve'];
const playerContribution = { ada: 30, me: 30, bob: 20, gone: 5 };

test('equal points share a rank with the player first, and players with too few points have none', () => {
  const quest = { ...defaultQuest(), questId: 'q', minimumContribution: 10, playerContribution };
  const rows = questContributors(quest, members, me).map(
    ({ playerId, rank = '-', isTop }) => `${playerId} ${rank}${isTop ? ' top' : ''}`,
  );
  expect(rows).toEqual(['me 1 top', 'ada 1 top', 'bob 2', 'gone -', 'eve -']);
});

test('ranks in a race earn boxes above the minimum points; a locked race has neither ranks nor boxes', () => {
  const race = { ...defaultWeeklyRace(), raceId: 'r', rewardPoints: 20, playerContribution };
  const rows = (isLocked: boolean) =>
    raceContributors({ ...race, isLocked }, members, me).map(
      ({ playerId, rank = '-', box = '', isMember }) => `${playerId} ${rank} ${box}${isMember ? '' : 'left'}`,
    );
  expect(rows(false)).toEqual(['me 1 gold', 'ada 1 gold', 'bob 2 silver', 'gone 3 left', 'eve - ']);
  expect(rows(true)).toEqual(['me - ', 'ada - ', 'bob - ', 'gone - left', 'eve - ']);
});
