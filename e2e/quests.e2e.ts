import { afterAll, beforeAll, expect, test } from 'vitest';
import { earnPoints } from '../server/functions/groups/earnPoints';
import { newGroupRecord } from '../src/data/groups/createGroup';
import { groupShape } from '../src/records/groups/Group';
import { readPlayerInventory } from '../src/records/PlayerInventory';
import { type OpenGame, openGame } from './support/openGame';
import { newGuest } from './support/players';
import { button, fastForwardUntil, takeClock } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game.close());

test('a group wins its quest, and the player finds the reward at home and collects it once', async () => {
  const { id, page } = await newGuest(game);
  const coins = () =>
    game.documents((documents) => readPlayerInventory(documents.get(['inventory', id])!)).coins;
  const before = coins();
  game.documents((documents) => {
    documents.update(['users', id], [[['level'], 4]]);
    const group = newGroupRecord('g', id, { type: 'private', name: 'Night Owls' });
    documents.set(
      ['groups', 'g'],
      groupShape.write({ ...group, memberIds: [id, 'ada', 'bob', 'eve', 'joe'] }),
    );
  });
  game.documents((documents) => earnPoints(documents, 'g', id, 150));
  // A reward stays even if the group is deleted.
  game.documents((documents) => documents.delete(['groups', 'g']));

  await takeClock(page);
  await (await fastForwardUntil(button(page, /You have a reward to claim/))).click();
  await (await fastForwardUntil(button(page, 'CLAIM'))).click();
  await (await fastForwardUntil(button(page, 'CLAIM REWARD'))).dblclick();
  await (await fastForwardUntil(button(page, 'OKAY'))).click();
  await fastForwardUntil(page.getByText('0 Rewards to be claimed'));
  await expect.poll(coins).toBe(before + 15);
});
