import { afterAll, beforeAll, expect, it } from 'vitest';
import { newGroupRecord } from '../src/data/groups/createGroup';
import { newGroupMember } from '../src/data/groups/recordStep';
import { turnChanges } from '../src/data/groups/turnChanges';
import { documentPath } from '../src/records/documentPath';
import { groupShape } from '../src/records/groups/Group';
import { groupMemberShape } from '../src/records/groups/GroupMember';
import { type OpenGame, openGame } from './support/openGame';
import { draw, newGuest, skipHints, startGameWith } from './support/players';
import { button } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

it('uses the backend’s time on a phone whose clock is two days ahead', async () => {
  const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
  const { page } = ada;
  await page.addInitScript(() => {
    const { now } = Date;
    const ahead = () => now() + Number(window.name || 48) * 3_600_000;
    globalThis.Date = class extends Date {
      constructor(...parts: unknown[]) {
        super(...((parts.length > 0 ? parts : [ahead()]) as []));
      }
      static override now = ahead;
    } as DateConstructor;
  });
  await skipHints(page);

  // Spotlight shows a drawing for exactly one day.
  await startGameWith(ada, bo);
  await draw(ada, 'Easy');
  await button(page, 'SEND').click();
  await button(page, 'Add to Spotlight').click();
  await button(page, 'Added to Spotlight').waitFor();
  await button(page, 'OKAY').click();
  // Home may ask for the player's name.
  const question = button(page, 'Close');
  await page.addLocatorHandler(question, () => question.first().click());

  // A reply must count as unread, and show below the first message.
  const say = async ({ page }: typeof ada, text: string) => {
    await page.getByLabel('Say Something').fill(text);
    await button(page, 'Send').click();
  };
  await page.getByRole('listitem').getByText('Their turn').click();
  await say(ada, 'Who wins?');
  await bo.page.getByLabel('1 unread').waitFor();
  await button(page, 'Back').click();
  await bo.page.getByRole('listitem').getByText('Your turn to guess').click();
  await button(bo.page, 'Chat 1 unread').click();
  await say(bo, 'I do');
  await page.getByLabel('1 unread').waitFor();
  await page.getByRole('listitem').getByText('Their turn').click();
  await page.getByText('I do').waitFor();
  const places = ['Who wins?', 'I do'].map(async (text) => (await page.getByText(text).boundingBox())!.y);
  const [asked, answered] = await Promise.all(places);
  expect(asked).toBeLessThan(answered!);
  await button(page, 'Back').click();

  // A new drawing on a canvas can be guessed for two days.
  game.documents((documents) => {
    const memberIds = [ada.id, bo.id];
    const group = newGroupRecord('owls', bo.id, { type: 'private', name: 'Night Owls' });
    documents.set(['groups', 'owls'], groupShape.write({ ...group, memberIds }));
    for (const id of memberIds) {
      documents.update(['users', id], [[['level'], 2]]);
      const member = newGroupMember(id, id === bo.id ? 'owner' : 'member');
      documents.set(['groups', 'owls', 'members', id], groupMemberShape.write(member));
    }
  });
  game.documents((documents) => {
    const [canvas] = documents.query({ collection: ['groups', 'owls', 'slots'] });
    const turn = { state: 'guess', turn: bo.id, turnDrawingKey: 'fresh', expired: false } as const;
    documents.update(documentPath('groups/slots', 'owls', canvas!.id), turnChanges(turn));
  });
  await button(page, 'GROUPS').click();
  await page.getByText('YOUR GROUPS').waitFor();
  await button(page, /PLAY$/).last().click();
  await page.getByText('in 47 hrs').waitFor();

  // The clock is changed while the game is open.
  await page.evaluate(() => {
    window.name = '96';
  });
  await page.getByText('in 47 hrs').waitFor({ state: 'detached' });
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await page.getByText('in 47 hrs').waitFor();
});
