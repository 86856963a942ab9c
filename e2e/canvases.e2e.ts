import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { newGroupRecord } from '../src/data/groups/createGroup';
import { newGroupMember } from '../src/data/groups/recordStep';
import { readGroupDrawingMap } from '../src/records/DrawingData';
import { groupShape } from '../src/records/groups/Group';
import { groupMemberShape } from '../src/records/groups/GroupMember';
import { type OpenGame, openGame } from './support/openGame';
import { type GuestPlayer, newGuest, sketch, skipHints } from './support/players';
import { sendDrawing } from './support/sendDrawing';
import { solve, tapAtOnce } from './support/turns';

const groupId = 'owls';
let game: OpenGame;
let members: readonly [GuestPlayer, GuestPlayer, GuestPlayer];

beforeAll(async () => {
  game = await openGame();
  members = await Promise.all([newGuest(game), newGuest(game), newGuest(game)]);
  const memberIds = members.map(({ id }) => id);
  for (const { page } of members) {
    await page.addLocatorHandler(page.getByText('Streak Broken'), () => action(page, 'OKAY').click());
    await page.addLocatorHandler(page.getByText('Too Late!'), () => action(page, 'GUESS').click());
  }
  game.documents((documents) => {
    const group = newGroupRecord(groupId, memberIds[0]!, { type: 'private', name: 'Night Owls' });
    documents.set(['groups', groupId], groupShape.write({ ...group, memberIds }));
    for (const id of memberIds) {
      documents.update(['users', id], [[['level'], 2]]);
      documents.set(
        ['groups', groupId, 'members', id],
        groupMemberShape.write(newGroupMember(id, id === memberIds[0] ? 'owner' : 'member')),
      );
    }
  });
});
afterAll(() => game?.close());

/** Finds a button that starts something, and not the marks that only show the state of each canvas. */
const action = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).and(page.locator('button:not([aria-pressed])')).last();
const streak = () => game.documents((documents) => documents.get(['groups', groupId]))?.currentStreak;

/** Opens the group's canvases for a player who needs no more hints. */
async function enter({ page }: GuestPlayer): Promise<void> {
  await skipHints(page);
  await page.getByRole('button', { name: 'New game' }).waitFor();
  await page.getByRole('button', { name: 'GROUPS', exact: true }).click();
  await page.getByText('YOUR GROUPS').waitFor();
  await action(page, /PLAY$/).click();
  await page.locator('[data-route="/groupHomeScreen"]').waitFor();
}

async function draw(player: GuestPlayer): Promise<void> {
  await action(player.page, /^Easy/).click();
  await sketch(player, '/groupDrawingScreen');
}

async function send(player: GuestPlayer): Promise<void> {
  const { page } = player;
  await draw(player);
  await action(page, 'SEND').click();
  await page.getByText('You sent a drawing to').waitFor();
}

/** Opens the next drawing that can be guessed. Returns its word. */
async function guess({ page }: GuestPlayer, artist: GuestPlayer): Promise<string> {
  const cards = page.getByRole('button', { name: /^Canvas \d: GUESS$/ });
  await cards.first().click();
  await action(page, 'GUESS').click();
  await page.getByText('You are guessing').waitFor();
  const found = game.documents((documents) =>
    documents.query({
      collection: ['drawings_v3'],
      where: [{ field: ['pid'], is: '==', value: artist.id }],
      orderBy: [{ field: ['meta', 'ct'], descending: true }],
    }),
  );
  return readGroupDrawingMap(found[0]!.data).meta.word.word;
}

test('friends race for a first guess, lose their streak and win it back; a removed member keeps their drawing', async () => {
  const [ada, bob, eve] = members;
  await enter(ada);
  await action(ada.page, 'DRAW').click();
  await send(ada);

  await Promise.all([enter(bob), enter(eve)]);
  const [word] = await Promise.all([guess(bob, ada), guess(eve, ada)]);
  await Promise.all([solve(bob.page, word), solve(eve.page, word)]);
  const hasWon = ({ page }: GuestPlayer) => page.getByText("Now it's your turn to draw!").isVisible();
  // Only one of them can win, so this waits for either.
  await expect.poll(async () => (await hasWon(bob)) || (await hasWon(eve)), { timeout: 60_000 }).toBe(true);
  await expect.poll(streak).toBe(1);

  const [first, second] = (await hasWon(bob)) ? [bob, eve] : [eve, bob];
  await action(first.page, 'DRAW').click();
  await send(first);
  await Promise.all([enter(ada), enter(second)]);
  await Promise.all([guess(ada, first), guess(second, first)]);
  for (const { page } of [ada, second]) {
    await action(page, 'Back').click();
    await action(page, 'Give Up').click();
    await page.getByText('The word was').or(page.getByText('You can try guessing again')).first().waitFor();
  }
  await second.page.getByText('The group streak has been broken').waitFor();
  await expect.poll(streak).toBe(0);

  await enter(first);
  await action(first.page, 'DRAW').click();
  await send(first);
  await enter(ada);
  await solve(ada.page, await guess(ada, first));
  await ada.page.getByText("Now it's your turn to draw!").waitFor();
  await expect.poll(streak).toBe(1);

  await action(ada.page, 'DRAW').click();
  await ada.page.getByText('Select a Word').waitFor();
  // Whoever has lost a canvas before drawing anything is free to play something else.
  game.documents((documents) => {
    const collection = ['groups', groupId, 'slots'];
    const [canvas] = documents.query({ collection, where: [{ field: ['turn'], is: '==', value: ada.id }] });
    documents.update(
      [...collection, canvas!.id],
      [
        [['state'], 'empty'],
        [['turn'], ''],
      ],
    );
  });
  await ada.page.getByText('Your turn is over').waitFor();
  sendDrawing(game, bob, ada);
  await tapAtOnce(ada.page, '[role=status] button', 'PLAY');
  await ada.page.getByText('You are guessing').waitFor();

  await enter(ada);
  await action(ada.page, 'DRAW').click();
  await draw(ada);
  await action(ada.page, 'Group chat').click();
  await ada.page.getByRole('heading', { name: 'Chat of Night Owls' }).waitFor();
  const others = members.map(({ id }) => id).filter((id) => id !== ada.id);
  game.documents((documents) =>
    documents.update(
      ['groups', groupId],
      [
        [['memberIds'], others],
        [['ownerIds'], others.slice(0, 1)],
        [['bannedIds'], [ada.id]],
      ],
    ),
  );
  await ada.page.getByText('Your drawing is saved').waitFor();
});
