import { afterAll, beforeAll, expect, it } from 'vitest';
import { dismissOfflineNotice } from './support/dismissOfflineNotice';
import { type OpenGame, openGame } from './support/openGame';
import { newGuest } from './support/players';
import { sendDrawing } from './support/sendDrawing';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

it('lets two players talk, react and mute the chat, and counts unread messages', async () => {
  const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
  const id = sendDrawing(game, ada, bo);

  const say = async ({ page }: typeof ada, text: string) => {
    await page.getByLabel('Say Something').fill(text);
    await page.getByRole('button', { name: 'Send' }).click();
  };
  // After a first drawing, home may ask for the player's name.
  const question = ada.page.getByRole('button', { name: 'Close', exact: true });
  await ada.page.addLocatorHandler(question, () => question.click());
  await ada.page.getByRole('tab', { name: 'THEIR TURNS' }).click();
  await ada.page.getByRole('listitem').getByText('Their turn').click();
  await ada.page.getByText('turn to draw').waitFor();
  const notices = await dismissOfflineNotice(ada.page);
  // A message written offline waits, and is sent once.
  await ada.page.context().setOffline(true);
  await say(ada, 'Guess this!');
  // The keyboard stays open for the next message.
  await ada.page.locator('textarea:focus').waitFor();
  const sending = ada.page.getByText('Sending…');
  await expect.poll(() => sending.waitFor().then(notices)).toBeGreaterThan(0);
  await ada.page.context().setOffline(false);
  await bo.page.getByLabel('1 unread').waitFor();
  await sending.waitFor({ state: 'detached' });

  await bo.page.getByRole('listitem').getByText('Your turn').click();
  await bo.page.getByRole('button', { name: 'Chat 1 unread' }).click();
  await bo.page.getByText('Guess this!').click({ delay: 600 });
  await bo.page.getByRole('button', { name: '😂' }).click();
  await ada.page.getByLabel('Reactions: 😂').waitFor();
  await bo.page.getByRole('dialog').waitFor({ state: 'detached' });
  await bo.page.getByText('Guess this!').click({ delay: 600 });
  await bo.page.getByRole('button', { name: 'Reply' }).click();
  // The keyboard opens for the answer.
  await bo.page.locator('textarea:focus').waitFor({ timeout: 10_000 });
  await say(bo, 'Easy');
  await ada.page.getByText('Easy').waitFor();

  // Some browsers shorten the page for the keyboard and scroll to the field, which must stay visible above the
  // keyboard.
  const field = bo.page.getByLabel('Say Something');
  await field.focus();
  await field.evaluate((input) => window.addEventListener('resize', () => input.scrollIntoView()));
  await bo.page.setViewportSize({ width: 390, height: 480 });
  await expect.poll(async () => Math.round((await field.boundingBox())!.y / 10)).toBe(43);

  await ada.page.getByRole('button', { name: /^Open/ }).last().click();
  await ada.page.getByRole('switch', { name: /Chat/ }).click();
  await ada.page.getByRole('button', { name: 'Cancel' }).click();
  await ada.page.getByText('You have muted chat messages').waitFor();
  expect(await ada.page.getByLabel('Say Something').isDisabled()).toBe(true);
  const messages = game.documents((documents) => documents.query({ collection: ['games_v1', id, 'chat'] }));
  expect(messages.map(({ data }) => data.m_text).sort()).toEqual(['Easy', 'Guess this!']);
});
