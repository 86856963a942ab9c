import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { Timestamp } from '../src/backend/Timestamp';
import { finishedGuess } from '../src/data/games/turnRules';
import { readGameDrawingMap } from '../src/records/DrawingData';
import { gameDataToJson, readGameData } from '../src/records/GameData';
import { dismissOfflineNotice } from './support/dismissOfflineNotice';
import { type OpenGame, openGame } from './support/openGame';
import { draw, findOpponent, newGuest, startGameWith } from './support/players';
import { sendDrawing } from './support/sendDrawing';
import { finishAnimations, newestWord, takeClock, tapAtOnce } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

async function drawWithFinger(page: Page, canvas: Locator): Promise<void> {
  await canvas.click({ trial: true });
  const { x, y } = (await canvas.boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: x + 100, y: y + 100 });
  await touch('touchMove', { x: x + 200, y: y + 150 });
  await touch('touchEnd');
}

it('keeps a drawing while offline, and sends it once when the connection is back', async () => {
  const [artist, guesser] = await Promise.all([newGuest(game), newGuest(game)]);
  const { page } = artist;
  await takeClock(page);
  await startGameWith(artist, guesser);
  await draw(artist, 'Easy');

  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await dismissOfflineNotice(page);
  // Draws before the button has returned to its position.
  await button('Colors').click();
  await button('Blue').click();
  await page.getByLabel('Drawing canvas').click();
  await page.context().setOffline(true);
  await button('SEND').click();
  await page.getByText('Sending').waitFor();
  await page.clock.runFor(15_000);
  await page.getByText('Your drawing is still here').waitFor();
  await button('Send again').click();
  await page.context().setOffline(false);
  await page.getByText('Your drawing was sent to').waitFor({ state: 'attached' });
  await guesser.page.getByText('Your turn to guess').first().waitFor();

  const stored = game.documents((documents) => {
    const [found] = documents.query({ collection: ['games_v1'] });
    const drawings = documents.query({ collection: ['drawings_v3'] });
    const { commands } = readGameDrawingMap(drawings[0]!.data);
    return {
      drawings: drawings.length,
      lastSteps: commands.slice(-3).map(({ type }) => type),
      messages: documents.query({ collection: ['games_v1', found!.id, 'chat'] }).length,
    };
  });
  expect(stored).toEqual({ drawings: 1, lastSteps: ['setPenColor', 'penDown', 'penUp'], messages: 1 });
});

it('continues a drawing after the phone has unloaded the page', async () => {
  const [artist, guesser] = await Promise.all([newGuest(game), newGuest(game)]);
  const account = await artist.page.context().storageState();
  await startGameWith(artist, guesser);
  await draw(artist, 'Easy');
  const { page } = artist;
  const canvas = page.locator('[data-route="/draw"]').getByLabel('Drawing canvas');
  // No question before leaving: the browser only asks if the drawing would be lost.
  await page.goto('about:blank');
  await page.goto(game.url);
  await page.getByText('You are drawing').waitFor();
  await page.getByText('You are drawing').waitFor({ state: 'detached' });
  await drawWithFinger(page, canvas);
  // Reaches the game also if nothing was tapped since it was opened.
  await page.evaluate(() => history.back());
  await page.getByRole('button', { name: 'Play On' }).click();

  // A link may have opened the game in a second tab: the drawing is only ever in one of them.
  const tab = await page.context().newPage();
  await tab.goto(game.url);
  await findOpponent({ ...artist, page: tab }, guesser);
  await page.getByText('Your drawing goes on in another tab.').waitFor();
  const tablet = { ...artist, page: await game.phone({ storageState: account }) };
  await startGameWith(tablet, guesser);
  await draw(tablet, 'Medium');
  // Not earlier: a home that has just opened would take the drawing back by itself.
  await tab.close();
  await findOpponent(artist, guesser);
  await page.getByText('You are drawing').waitFor();
  await page.getByText('You are drawing').waitFor({ state: 'detached' });
  await canvas.click();
  await page.getByRole('button', { name: 'SEND', exact: true }).click();
  await page.getByText('Your drawing was sent to').waitFor({ state: 'attached' });
  const { data } = game.documents(
    (documents) =>
      documents.query({ collection: ['drawings_v3'] }).find(({ data }) => data?.pid === artist.id)!,
  );
  const lines = readGameDrawingMap(data).commands.filter(({ type }) => type === 'penDown');
  expect(lines).toHaveLength(5);
  await tablet.page.getByText('Your drawing is saved for your next turn').waitFor();
  await page.reload();
  await page.getByRole('button', { name: 'New game' }).waitFor();
  await page.waitForTimeout(1500);
  expect(await canvas.count()).toBe(0);
});

it('doesn’t lose a drawing when a banner opens another game, even from a page above it', async () => {
  const [artist, guesser, friend] = await Promise.all([newGuest(game), newGuest(game), newGuest(game)]);
  // In a player's first drawing no other games are offered afterwards.
  game.documents((documents) => documents.update(['users', artist.id], [[['stats', 'drawings'], 1]]));
  await startGameWith(artist, guesser);
  await draw(artist, 'Easy');
  const { page } = artist;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await button(/open the shop/).click();
  await page.locator('[data-route="/shop"]').waitFor();
  sendDrawing(game, friend, artist);
  await tapAtOnce(page, '[role=status] button', 'PLAY');
  await page.getByText('You will lose your drawing').waitFor();
  await button('Play On').click();
  await button('SEND').click();
  const games = page.getByRole('region', { name: 'Your games' });
  // The finger's touch stops the countdown after which that game opens by itself; lifting it opens the game.
  await games.getByRole('button', { name: /PLAY/ }).click({ delay: 100 });
  await page.locator('[data-route="/guess"]').waitFor();
});

it('doesn’t send a drawing that was cancelled while offline', async () => {
  const artist = await newGuest(game);
  const guesser = await newGuest(game);
  const { page } = artist;
  await takeClock(page);
  await startGameWith(artist, guesser);
  await draw(artist, 'Easy');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const theirTurn = guesser.page.getByText('Your turn to guess').first();
  await dismissOfflineNotice(page);
  await page.context().setOffline(true);
  await button('SEND').click();
  await page.clock.runFor(16_000);
  await button('Back to it').click();
  // Not sooner, or the drawing may be sent before the tap takes effect.
  await button('Back to it').waitFor({ state: 'detached' });
  await page.context().setOffline(false);
  await page.clock.runFor(10_000);
  await page.waitForTimeout(2000);
  expect(await theirTurn.isVisible()).toBe(false);

  await page.getByLabel('Drawing canvas').click();
  await button('SEND').click();
  await page.getByText('Your drawing was sent to').waitFor({ state: 'attached' });
  await theirTurn.waitFor();
});

it('tells the artist at once that the game was deleted, and keeps the drawing', async () => {
  const [artist, friend] = await Promise.all([newGuest(game), newGuest(game)]);
  const path = ['games_v1', sendDrawing(game, friend, artist)];
  game.documents((documents) => {
    const guessed = finishedGuess(readGameData(documents.get(path)!), artist.id, true, Timestamp.now());
    documents.set(path, gameDataToJson(guessed!));
  });
  const { page } = artist;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await page.getByRole('listitem').getByText('Your turn to draw').click();
  await draw(artist, 'Easy');
  await button('Back').click();
  const question = page.getByText('Are you sure?');
  await question.waitFor();
  game.documents((documents) => documents.delete(path));
  await page.getByText('This game has been deleted.').waitFor();
  await question.waitFor({ state: 'detached' });
  await button('Save it').click();
  await page.getByText('Your drawing is kept on your profile.').waitFor();
  await button('Home').click();
  await button('PROFILE').click();
  await page.getByRole('tab', { name: 'Drawings' }).click();
  await button(newestWord(game).word).waitFor();
});

it('doesn’t open the next game by itself for a player who shares the sent drawing', async () => {
  const [artist, guesser, friend] = await Promise.all([newGuest(game), newGuest(game), newGuest(game)]);
  sendDrawing(game, friend, artist);
  game.documents((documents) => documents.update(['users', artist.id], [[['stats', 'drawings'], 1]]));
  const { page } = artist;
  await takeClock(page);
  await startGameWith(artist, guesser);
  await draw(artist, 'Easy');
  await page.getByRole('button', { name: 'SEND', exact: true }).click();
  await page.getByRole('button', { name: 'Share It' }).click();
  for (let second = 0; second < 20; second++) {
    await page.clock.runFor(1000);
    await finishAnimations(page);
  }
  expect(await page.locator('[data-route="/loadGame"], [data-route="/guess"]').count()).toBe(0);
});

it('players who play with whoever comes meet after both have drawn, and guess each other', async () => {
  const players = await Promise.all([newGuest(game), newGuest(game)]);
  for (const player of players) {
    const { page } = player;
    await page.getByRole('article').filter({ hasText: 'RANDOM MATCH' }).getByRole('button').click();
    await draw(player, 'Easy');
    await page.getByRole('button', { name: 'SEND', exact: true }).click();
  }
  for (const { page } of players) {
    await page.getByRole('button', { name: 'GUESS', exact: true }).click();
    await page.getByText('You are guessing').waitFor();
  }
});
