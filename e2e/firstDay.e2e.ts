import type { Page, Route } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type OpenGame, openGame } from './support/openGame';
import { newGuest } from './support/players';
import { button } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

/** Taps every button that leads on, as a new player would, until the first words to draw show. */
async function reachFirstWords(page: Page): Promise<void> {
  const words = page.getByText('Select a Word');
  const ways = ['Try Again', 'Play as Guest', 'PLAY'].map((name) => button(page, name).last());
  while (!(await words.isVisible())) {
    for (const way of ways) {
      if (await way.isVisible()) await way.click({ timeout: 1000 }).catch(() => {});
    }
    await page.waitForTimeout(300);
  }
}

it.each([
  ['the game itself', /\/index-[^/]*\.js/],
  ['the code for signed-in players', /\/player-[^/]*\.js/],
  ['the tutorial', /\/FtuePage-[^/]*\.js/],
  ['a practice drawing', /\/sun-[^/]*\.json/],
  ['the word lists for names', /\/names-[^/]*\.json/],
])('a new player gets in even if the first request for %s fails', async (_what, address) => {
  const context = await game.browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
  const page = await context.newPage();
  await page.route(address, (route) => route.abort(), { times: 1 });
  await page.goto(game.url);
  await reachFirstWords(page);
  await context.close();
});

it('gives a slow start more time after a tap on Try Again, which begins all downloads anew', async () => {
  const context = await game.browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
  const page = await context.newPage();
  // Four times faster. A fake clock would hide that the page was loaded again.
  await page.addInitScript(() => {
    const wait = setTimeout;
    window.setTimeout = ((run: () => void, time = 0, ...given: []) =>
      wait(run, time / 4, ...given)) as typeof setTimeout;
  });
  await page.route(/\/start-[^/]*\.js/, () => {});
  await page.goto(game.url, { waitUntil: 'commit' });
  const [notice, again] = [page.getByText('This takes longer than usual.'), button(page, 'Try Again')];
  const reloaded = page.waitForEvent('framenavigated');
  await again.click();
  await reloaded;
  await notice.waitFor();
  expect(await again.isVisible()).toBe(false);
  await again.waitFor();
  await context.close();
});

it('opens home even if the first request for its styles fails while the launch picture shows', async () => {
  const { page } = await newGuest(game);
  const styles = /\/home-[^/]*\.css/;
  await page.route(styles, (route) => route.abort(), { times: 1 });
  const failed = page.waitForEvent('requestfailed', (request) => styles.test(request.url()));
  // The launch picture stays until the first screen has its pictures.
  await page.route(/\/loading_img\.svg/, (route) => failed.then(() => route.continue()));
  await page.reload();
  await button(page, 'Level 1').click();
  await page.locator('[data-route="/levelProgress"]').getByRole('heading').first().waitFor();
});

it('the practice game waits for its first pictures on a slow connection', async () => {
  const context = await game.browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
  const page = await context.newPage();
  const picture = /\/ftue_graphic\.svg/;
  await page.route(picture, async (route) => {
    await page.waitForTimeout(1500);
    await route.continue();
  });
  const loadsAhead = page.waitForRequest(picture);
  await page.goto(game.url);
  await loadsAhead;
  await button(page, 'Play as Guest').click();
  await page.getByText('Draw & Guess').waitFor();
  const graphic = page.locator('img[src$="/ftue_graphic.svg"]');
  expect(await graphic.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
  await context.close();
});

it('opens home on phones whose last browser is from 2022, and tells owners of older ones to update', async () => {
  const { page } = await newGuest(game);
  await page.addInitScript(() => {
    for (const name of ['toSorted', 'toReversed', 'toSpliced', 'with'])
      Reflect.deleteProperty(Array.prototype, name);
    for (const name of ['timeout', 'any']) Reflect.deleteProperty(AbortSignal, name);
  });
  await page.reload();
  await button(page, 'New game').waitFor();

  await page.addInitScript(() => Reflect.deleteProperty(Object, 'hasOwn'));
  await page.reload({ waitUntil: 'commit' });
  await page.getByText('Your browser is too old for this game.').waitFor();
});

const levelPage = /\/LevelProgressPage-[^/]*\.js/;

/**
 * Returns a guest at home who never gets this file. Home preloads most of them, and on a busy computer it would have them
 * before the test takes them away.
 */
async function newGuestWithout(file: RegExp): Promise<Page> {
  const { page } = await newGuest(game);
  await page.route(file, (route) => route.abort());
  await page.reload();
  await button(page, 'New game').waitFor();
  return page;
}

it.each([
  ['a page', levelPage, (page: Page) => button(page, 'Level 1').click()],
  ['the words', /\/readWordFile-[^/]*\.js/, async () => {}],
  ['the groups', /\/rooms-[^/]*\.js/, async () => {}],
])(
  'starts anew when a newer version on the server no longer has the file of %s',
  async (_what, file, ask) => {
    const page = await newGuestWithout(file);
    const newer = '<title>Scrawlix Me</title><script type="module" src="/built/newer.js"></script>';
    const answer = { contentType: 'text/html', body: newer };
    await page.route(`${game.url}/`, (route) => route.fulfill(answer), { times: 1 });
    const started = page.waitForEvent('load');
    await ask(page);
    await started;
    await button(page, 'New game').waitFor();
  },
);

it('stays open when the network answers everything with a login page of its own', async () => {
  const page = await newGuestWithout(levelPage);
  const login = { contentType: 'text/html', body: '<h1>Welcome to our Wi-Fi</h1>' };
  // The game reports each failed try, and these errors would be printed.
  page.removeAllListeners('pageerror');
  await page.route(/./, (route) => route.fulfill(login));
  await button(page, 'Level 1').click();
  // The second try would load the whole game anew.
  for (const _ of [1, 2]) {
    await page.getByText('This page could not be shown.').waitFor();
    await button(page, 'Try Again').click();
  }
  await page.getByText('No connection. Please try again.').waitFor();
});

it('a page that could not be loaded without a connection shows by itself when there is one again', async () => {
  const page = await newGuestWithout(levelPage);
  page.removeAllListeners('pageerror');
  await button(page, 'Level 1').click();
  const again = button(page, 'Try Again');
  const failed = page.waitForEvent('requestfailed', (request) => levelPage.test(request.url()));
  await again.click();
  await failed;
  await again.waitFor();
  // The second try asks the server before it loads the game anew.
  const asked = new Promise<Route>((resolve) => page.route(`${game.url}/`, resolve, { times: 1 }));
  await again.click();
  const question = await asked;
  expect(await again.isDisabled()).toBe(true);
  await page.route(levelPage, (route) => route.continue());
  // The page isn't really offline, or the notice about that could come up under the tap.
  await page.evaluate(() => window.dispatchEvent(new Event('online')));
  const title = page.locator('[data-route="/levelProgress"]').getByRole('heading').first();
  await title.waitFor();
  // By now that isn't needed any more.
  const answered = page.waitForResponse(`${game.url}/`);
  await question.continue();
  await (await answered).finished();
  await page.evaluate(async () => (await fetch('/')).text());
  await title.waitFor();
});

it('a new player meets the sender of their invitation after the practice game, not before', async () => {
  const friend = await newGuest(game);
  game.server.services.config.set({ ftue_skip_enabled: true });
  const page = await game.phone();
  await page.goto(`${game.url}/invite?playerId=${friend.id}`);
  await button(page, 'Play as Guest').click();
  await button(page, 'Skip Practice').waitFor();
  await page.reload();
  await button(page, 'Skip Practice').click();
  await page.locator('[data-route="/createGame"]').getByText(new RegExp(friend.name, 'i')).waitFor();
  await page.getByText('Choose a Word to Draw').waitFor();
  await page.reload();
  await button(page, 'New game').waitFor();
  expect(await page.locator('[data-route="/createGame"]').count()).toBe(0);
});
