import { afterAll, beforeAll, expect, test } from 'vitest';
import { type OpenGame, openGame } from './support/openGame';
import { type GuestPlayer, newGuest, skipHints } from './support/players';
import { button } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game.close());

/** Returns a guest at the groups tab who may create groups and needs no more hints. */
async function newFounder(): Promise<GuestPlayer> {
  const player = await newGuest(game);
  game.documents((documents) => documents.update(['users', player.id], [[['level'], 4]]));
  await skipHints(player.page);
  await button(player.page, 'GROUPS').click();
  return player;
}

test('a player creates a group, invites a friend twice, and removes them while they are looking at it', async () => {
  const [ada, bob] = await Promise.all([newFounder(), newFounder()]);
  await button(ada.page, 'CREATE GROUP').click();
  await ada.page.getByLabel('Group Name').fill('Night Owls 🦉');
  await button(ada.page, 'CREATE').click();
  await button(ada.page, 'Search Players').click();
  await ada.page.getByRole('searchbox').fill(bob.name);
  const bringIn = async () => {
    await button(ada.page, new RegExp(`^Add ${bob.name}`, 'i')).click();
    await button(bob.page, /invited you to join/)
      .last()
      .click();
    await button(bob.page, 'Accept').click();
    await bob.page.locator('[data-route="/groupHomeScreen"]').waitFor();
  };
  await bringIn();
  // Leaves and joins again: the later removal must be announced even to a player who has left before.
  await bob.page.getByRole('button', { name: /^Night Owls .* Online/ }).click();
  await button(bob.page, 'Exit Group').click();
  await button(bob.page, 'YES').click();
  await bringIn();

  await button(ada.page, 'Back').click();
  await ada.page.getByText('Playing', { exact: true }).waitFor();
  await expect.poll(() => ada.page.locator(':focus').getAttribute('aria-label')).toBe('Search Players');
  const [group] = game.documents((documents) => documents.query({ collection: ['groups'] }));
  expect(group?.data).toMatchObject({ memberIds: [ada.id, bob.id], invitedIds: [], ownerIds: [ada.id] });
  // The game ignores a second quick tap at the same position, since it was meant for the page before.
  await ada.page.waitForTimeout(1000);
  await button(ada.page, 'Back').click();
  await ada.page.getByRole('button', { name: /^Night Owls .* Online/ }).click();

  // A name that was changed back follows the group again, since another admin may rename it.
  await button(ada.page, 'Edit Group').click();
  const name = ada.page.getByLabel('Group Name');
  for (const text of ['Night Owls', 'Night Owls 🦉']) await name.fill(text);
  game.documents((documents) => documents.update(['groups', group!.id], [[['name'], 'Night Owls 🦇']]));
  await expect.poll(() => name.inputValue()).toBe('Night Owls 🦇');
  // The phone closes the game while Ada is renaming the group.
  await name.fill('Night Owls & Bats');
  await ada.page.reload();
  await ada.page.getByRole('button', { name: /^Night Owls .* Group/ }).click();
  await ada.page.getByRole('button', { name: /^Night Owls .* Online/ }).click();
  await button(ada.page, 'Edit Group').click();
  await button(ada.page, 'UPDATE').click();
  await ada.page.getByRole('heading', { name: 'Night Owls & Bats' }).waitFor();

  await button(ada.page, new RegExp(`^What to do with ${bob.name}`, 'i')).click();
  await button(ada.page, 'Remove from Group').click();
  await button(ada.page, 'Remove').click();
  await bob.page.getByText('You were kicked out').waitFor();
});
