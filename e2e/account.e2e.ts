import { afterAll, beforeAll, it } from 'vitest';
import { type OpenGame, openGame } from './support/openGame';
import { button } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

it('takes a player who signs out and in again back home', async () => {
  const { commits } = game.server.services;
  const page = await game.phone();
  const signIn = async () => {
    await button(page, 'Play with Friends').click();
    const provider = page.frameLocator('iframe[title="Sign in"]');
    await provider.getByLabel('Your name').fill('Wilma Quill');
    await provider.getByRole('button', { name: 'Continue' }).click();
  };
  await signIn();
  await button(page, 'PLAY').waitFor();
  const [player] = commits.run((documents) => documents.query({ collection: ['users'] }));
  commits.run((documents) => documents.update(['users', player!.id], [[['level'], 3]]));
  await page.reload();

  await button(page, 'PROFILE').click();
  await button(page, 'SETTINGS').click();
  await button(page, 'Log Out').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Log Out' }).click();
  await signIn();
  await button(page, 'New game').waitFor();
});
