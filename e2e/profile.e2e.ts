import { stat } from 'node:fs/promises';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type OpenGame, openGame } from './support/openGame';
import { clearPicture, storedColors, turnedPhoto } from './support/photos';
import { draw, newGuest, startGameWith } from './support/players';
import { button } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

it('shows a drawing in Spotlight for a day, and lists its viewers and their reactions', async () => {
  const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
  await startGameWith(ada, bo);
  await draw(ada, 'Easy');
  await button(ada.page, 'SEND').click();
  await button(ada.page, 'Add to Spotlight').click();
  await button(ada.page, 'Added to Spotlight').waitFor();
  await button(ada.page, 'OKAY').click();

  // At this level home points once at a friend's Spotlight.
  game.documents((documents) => documents.update(['users', bo.id], [[['level'], 4]]));
  await bo.page.reload();
  await bo.page.getByText("friend's Spotlight").waitFor();
  await bo.page
    .getByRole('button', { name: /^Open / })
    .first()
    .click();
  // Spotlight shows its introduction first.
  await bo.page.getByText('Tap to close').click();
  await button(bo.page, 'React to the drawing').click();
  await button(bo.page, '👏').click();
  await bo.page.getByLabel('You reacted with 👏').waitFor({ state: 'detached' });
  // The last drawing closes by itself, and returns to the previous page.
  await bo.page.getByText('YOUR TURNS').waitFor();

  // Two taps that a busy phone answers at the same time open Spotlight once.
  await button(ada.page, 'PROFILE').evaluate((tab: HTMLElement) => {
    tab.click();
    tab.click();
  });
  await ada.page.getByText('Tap to close').click();
  await ada.page.getByRole('button', { name: 'Views 1' }).click();
  await ada.page.getByText('1 VIEW').waitFor();
  await ada.page.getByRole('listitem').getByAltText('👏').waitFor();
  await button(ada.page, 'Close').last().click();
  await button(ada.page, 'Remove from Spotlight').click();
  await button(ada.page, 'YES').click();
  await ada.page.getByText('Joined on').waitFor();
  const left = () => game.documents((documents) => documents.query({ collection: ['spotlight'] }));
  await expect.poll(left).toEqual([]);

  await ada.page.getByRole('tab', { name: 'Drawings' }).click();
  await ada.page.locator('section button:has(img[src*="files"])').first().click();
  const download = ada.page.waitForEvent('download');
  await button(ada.page, 'SHARE').click();
  const picture = await (await download).path();
  expect((await stat(picture)).size).toBeGreaterThan(2000);
  await ada.page.getByText('Image saved successfully!').waitFor();

  const insideOtherApp =
    'Mozilla/5.0 (Linux; Android 14; wv) AppleWebKit/537.36 Chrome/126.0.0.0 Safari/537.36';
  await ada.page.evaluate(
    (value) => Object.defineProperty(navigator, 'userAgent', { value }),
    insideOtherApp,
  );
  await button(ada.page, 'SHARE').click();
  await ada.page.getByText('Your drawing could not be shared.').waitFor();
});

it('saves a new name, and a photo as upright and opaque as others will see it', async () => {
  const { id, page } = await newGuest(game);
  await button(page, 'PROFILE').click();
  await page.getByRole('button', { name: /change the name/ }).click();
  await page.getByRole('textbox', { name: 'Name' }).fill('  Foxytrot ');
  await button(page, 'Update').click();
  await button(page, 'Foxytrot, change the name').waitFor();
  const focused = () => page.locator(':focus').getAttribute('aria-label');
  await expect.poll(focused).toBe('Foxytrot, change the name');

  const choose = async (buffer: Buffer) => {
    await button(page, 'Change the photo').click();
    const chooser = page.waitForEvent('filechooser');
    await page.getByText('Choose Existing').click();
    await (await chooser).setFiles({ name: 'photo', mimeType: 'image/*', buffer });
  };
  await choose(await turnedPhoto());
  await expect.poll(() => storedColors(game, id)).toEqual(['#f00', '#f00', '#00f', '#00f']);
  await choose(await clearPicture());
  await expect.poll(() => storedColors(game, id)).toEqual(['#fff', '#fff', '#fff', '#fff']);
});
