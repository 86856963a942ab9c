import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { newGroupRecord } from '../src/data/groups/createGroup';
import { groupShape } from '../src/records/groups/Group';
import { dismissOfflineNotice } from './support/dismissOfflineNotice';
import { type OpenGame, openGame } from './support/openGame';
import { newGuest } from './support/players';
import { sendDrawing } from './support/sendDrawing';
import { button, restingBox, takeClock, tapAtOnce } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  // As in Android's browsers.
  game = await openGame([], ['--pull-to-refresh=1']);
});
afterAll(() => game?.close());

const row = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text });

it('shows live whose turn it is, and leads players out of a deleted game and a random match into a new one', async () => {
  const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
  const gameId = sendDrawing(game, ada, bo);
  await row(bo.page, 'Your turn to guess').waitFor();
  await ada.page.getByRole('tab', { name: 'THEIR TURNS' }).click();
  await row(ada.page, 'Their turn to guess').getByText('Their turn').click();
  await ada.page.getByText('turn to draw').waitFor();

  game.documents((documents) => documents.delete(['games_v1', gameId]));
  await ada.page.getByText('This game has been deleted.').waitFor();
  await ada.page.getByRole('button', { name: 'Back' }).click();
  await ada.page.getByText("You don't have any games yet!").waitFor();
  await bo.page.getByText("You don't have any games yet!").waitFor();

  // The search for the random match ends while the banner's game is opening, and must not replace it.
  await bo.page.getByRole('article').filter({ hasText: 'RANDOM MATCH' }).getByRole('button').click();
  await bo.page.locator('[data-route="/randomMatch"]').waitFor();
  sendDrawing(game, ada, bo);
  await tapAtOnce(bo.page, '[role=status] button', 'PLAY');
  await bo.page.getByText('You are guessing').waitFor();
});

it('archives a game, brings it back and deletes it', async () => {
  const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
  sendDrawing(game, ada, bo);
  const { page } = bo;
  const answer = (text: string) => page.getByRole('button', { name: text, exact: true }).click();
  const turn = row(page, 'Your turn to guess');
  const title = page.getByRole('button', { name: 'Archived Games' });
  const archive = turn.getByRole('button', { name: 'Archive' });
  // A long press shows the actions. Its end opens neither the game nor the action that is under the finger by then.
  const finger = await page.context().newCDPSession(page);
  const { x, y, width, height } = await restingBox(turn);
  const touchPoints = [{ x: x + width * 0.9, y: y + height / 2 }];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  // Waits until the row has stopped moving. Each of the two actions is as wide as a quarter of it.
  await expect.poll(async () => (await archive.boundingBox())!.x).toBeCloseTo(x + width * 0.75, 0);
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  // Sent without a pointer: for one, the test would wait until the button rests, and scroll home to its next page.
  await archive.dispatchEvent('click');
  await answer('Yes');
  // Two quick taps: the archive opens while home turns to its next page, and must not pull it back.
  const groups = page.getByRole('button', { name: 'GROUPS' });
  const taps = await Promise.all([groups, title].map((button) => button.elementHandle()));
  await page.evaluate((buttons) => {
    for (const button of buttons) (button as HTMLElement).click();
  }, taps);
  await page.getByRole('button', { name: 'GROUPS', pressed: true }).waitFor();
  const openPage = page.locator('[data-route="/home"] section:not([inert])', { hasText: 'Unlocks at' });
  await expect.poll(async () => Math.round((await openPage.boundingBox())!.x)).toBe(0);
  await page.getByRole('button', { name: 'GAMES', exact: true }).click();
  await turn.getByText('Your turn').click();
  await page.getByRole('button', { name: 'Unarchive' }).click();
  await page.getByText('You are guessing').waitFor();
  await page.reload();
  await turn.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: /^Delete/ }).click();
  await answer('Yes');
  await page.getByText("You don't have any games yet!").waitFor();
  await expect(title.count()).resolves.toBe(0);
});

it('goes on to a tab if its pages were stopped on their way there', async () => {
  const { page } = await newGuest(game);
  const groups = page.getByRole('region', { name: 'GROUPS' });
  // So does a finger that moves them just when the tab answers, but only now and then.
  await groups.locator('..').evaluate((pages) => {
    const stop = () => {
      pages.style.scrollSnapType = 'none';
      pages.scrollLeft = pages.clientWidth * 0.6;
    };
    pages.addEventListener('scroll', stop, { once: true });
  });
  await page.getByRole('button', { name: 'GROUPS' }).click();
  await expect.poll(async () => (await groups.boundingBox())!.x).toBe(0);
});

it('ends on the tab that was tapped last, however quick the taps', async () => {
  const { page } = await newGuest(game);
  const tabs = await Promise.all(['GROUPS', 'GAMES'].map((tab) => button(page, tab).elementHandle()));
  await page.evaluate(async ([groups, games]) => {
    for (const tab of [groups, games, groups]) {
      (tab as HTMLElement).click();
      await new Promise(requestAnimationFrame);
    }
  }, tabs);
  await button(page, 'GROUPS').and(page.locator('[aria-pressed=true]')).waitFor();
  await expect
    .poll(async () => (await page.getByRole('region', { name: 'GROUPS' }).boundingBox())?.x)
    .toBe(0);
});

it('turns to a tapped tab also on a busy phone, and just when the pages have come to rest', async () => {
  const { page } = await newGuest(game);
  await takeClock(page);
  await button(page, 'New game').waitFor();
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  for (const tab of ['PROFILE', 'GAMES']) {
    const left = async () => (await page.getByRole('region', { name: tab }).boundingBox())?.x;
    const before = await left();
    await button(page, tab).dispatchEvent('click');
    await page.clock.runFor(250);
    // A busy phone takes long between two steps on the way.
    await expect.poll(left).not.toBe(before);
    await page.clock.runFor(350);
    await expect.poll(left).toBe(0);
  }
});

it('turns its pages by a swipe on any of them, also after a tap on the tab that is open', async () => {
  const { page } = await newGuest(game);
  const left = async (tab: string) => (await page.getByRole('region', { name: tab }).boundingBox())?.x;
  await button(page, 'PROFILE').click();
  await expect.poll(() => left('PROFILE')).toBe(0);
  for (const [tab, next] of [
    ['PROFILE', 'SHOP'],
    ['SHOP', 'EVENTS'],
  ] as const) {
    await button(page, tab).click();
    await page.waitForTimeout(400);
    await page.mouse.move(195, 500);
    await page.mouse.wheel(-390, 0);
    // They once turned back after a moment.
    await page.waitForTimeout(1000);
    await expect.poll(() => left(next)).toBe(0);
  }
});

it('stays on its tab in a window of another size, and turns by the first swipe there', async () => {
  const { page } = await newGuest(game);
  const left = async (tab: string) => (await page.getByRole('region', { name: tab }).boundingBox())?.x;
  await button(page, 'GROUPS').click();
  await expect.poll(() => left('GROUPS')).toBe(0);
  await button(page, 'GAMES').click();
  await expect.poll(() => left('GAMES')).toBe(0);
  await page.setViewportSize({ width: 360, height: 844 });
  await expect.poll(() => left('GROUPS')).toBe(360);
  await page.mouse.move(60, 745);
  await page.mouse.wheel(360, 0);
  await expect.poll(() => left('GROUPS')).toBe(0);
  await page.setViewportSize({ width: 390, height: 844 });
  await expect.poll(() => left('EVENTS')).toBe(390);
});

it('asks nothing when its cards are pulled to the right, and is not loaded again when a list is pulled down', async () => {
  const { page } = await newGuest(game);
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  const pull = async (x: number, y: number, right: number, down: number) => {
    await touch('touchStart', { x, y });
    for (let part = 0.05; part <= 1; part += 0.05)
      await touch('touchMove', { x: x + part * right, y: y + part * down });
    await touch('touchEnd');
    await page.waitForTimeout(1000);
  };
  let loads = 0;
  page.on('load', () => loads++);
  // Browsers only go back from pages that the player has used.
  await button(page, 'GAMES').click();
  await page.getByText('RANDOM MATCH').waitFor();
  await pull(40, 150, 300, 0);
  expect(await page.getByText('Exit Game?').count()).toBe(0);
  await pull(195, 400, 0, 400);
  expect(loads).toBe(0);
});

it('keeps an archived group at hand in the groups tab, also if that has been open before', async () => {
  const { id, page } = await newGuest(game);
  const moths = newGroupRecord('moths', id, { type: 'private', name: 'Night Moths' });
  game.documents((documents) => {
    documents.update(['users', id], [[['level'], 2]]);
    documents.set(['groups', 'moths'], groupShape.write(moths));
  });
  const tab = (name: string) => page.getByRole('button', { name }).and(page.locator('[aria-pressed]'));
  const own = page.getByText('YOUR GROUPS');
  await tab('GROUPS').click();
  await own.waitFor();
  await tab('GAMES').click();
  await row(page, 'Night Moths').getByRole('button', { name: 'Archive' }).click();
  await own.waitFor({ state: 'detached' });
  await tab('GROUPS').click();
  await page.getByRole('button', { name: 'Archived Games' }).last().click();
  // The group's picture belongs to the row.
  await row(page, 'Night Moths').click({ position: { x: 36, y: 36 } });
  await page.getByRole('button', { name: 'Unarchive' }).waitFor();
});

it('lists groups as they were last seen until they are loaded, and returns to the list from one', async () => {
  const { id, page } = await newGuest(game);
  const owls = newGroupRecord('owls', id, { type: 'private', name: 'Night Owls' });
  game.documents((documents) => documents.set(['groups', 'owls'], groupShape.write(owls)));
  await row(page, 'Night Owls').waitFor();
  let load = () => {};
  const released = new Promise<void>((resolve) => {
    load = resolve;
  });
  await page.route(/\/rooms-[^/]+\.js/, (route) => released.then(() => route.continue()));
  await page.reload();
  await row(page, 'Night Owls').getByText('Night Owls').click();
  load();
  // No empty page comes first.
  const firstText = await page.waitForFunction(() => {
    const groupHome = document.querySelector<HTMLElement>('[data-route="/groupHomeScreen"]');
    return groupHome && { text: groupHome.textContent };
  });
  expect((await firstText.jsonValue())?.text).toContain('Night Owls');
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'GAMES', pressed: true }).waitFor();
});

it('opens and closes pages even if the browser never starts their animations', async () => {
  const { page } = await newGuest(game);
  await page.evaluate(() => {
    const { animate } = Element.prototype;
    Element.prototype.animate = function (...options) {
      const animation = animate.apply(this, options);
      animation.pause();
      return animation;
    };
  });
  const level = page.getByRole('button', { name: 'Level 1', exact: true });
  await level.click();
  await page.getByRole('button', { name: 'Back' }).click();
  await level.click();
});

it('opens a game once the connection is back', async () => {
  const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
  sendDrawing(game, ada, bo);
  const turn = row(bo.page, 'Your turn to guess').getByText('Your turn');
  await turn.waitFor();
  // Home loads the guessing page before it is needed.
  await bo.page.waitForFunction(() =>
    performance.getEntriesByType('resource').some(({ name }) => name.includes('GuessPage')),
  );
  await dismissOfflineNotice(bo.page);
  // On a busy machine, a tap from out here could come just when the notice opens, which takes it.
  await turn.evaluate((row: HTMLElement) => addEventListener('offline', () => row.click(), { once: true }));
  await bo.page.context().setOffline(true);
  await bo.page.getByAltText("Let's Scrawlix!").waitFor();
  await bo.page.waitForTimeout(1000);
  await bo.page.context().setOffline(false);
  await bo.page.getByText('You are guessing').waitFor();
});

it('lets two players start a game with each other at the same time, one of them by an invitation', async () => {
  const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
  await Promise.all([
    ada.page.goto(`${game.url}/invite?playerId=${bo.id}`),
    (async () => {
      await bo.page.getByRole('button', { name: 'New game' }).click();
      await bo.page.getByRole('searchbox').fill(ada.name);
      const results = bo.page.locator('section', { hasText: 'SEARCH RESULT' });
      await results.getByRole('button').first().click();
    })(),
  ]);
  await Promise.all([ada, bo].map(({ page }) => page.getByText('Choose a Word to Draw').waitFor()));
  await bo.page.getByRole('button', { name: 'Back' }).click();
  await expect(bo.page.getByText('YOUR TURNS').waitFor()).resolves.toBeUndefined();
  // Bo's drawing arrives first. It opens although Ada is still choosing a word for him.
  sendDrawing(game, bo, ada);
  await tapAtOnce(ada.page, '[role=status] button', 'PLAY');
  await ada.page.getByText('You are guessing').waitFor();
});

it('signs a guest in again whose browser has lost its data and is full, until they sign out', async () => {
  const { name, page } = await newGuest(game);
  const forget = async () => {
    await page.evaluate(() => {
      localStorage.clear();
      // All that browsers give to a page.
      localStorage.setItem('full', ' '.repeat(5 * 2 ** 20 - 'full'.length));
    });
    await page.reload();
  };
  // The saved session may belong to a player who used this browser before, or soon be too old. The game updates it
  // whenever it starts.
  const renewed = page.waitForResponse((response) => response.url().endsWith('/session'));
  await page.reload();
  await renewed;
  const tap = (button: string) => page.getByRole('button', { name: button, exact: true }).last().click();
  await forget();
  await tap('PROFILE');
  await page.getByText(name).first().waitFor();
  await tap('Settings');
  await tap('Log Out');
  await page.getByRole('dialog').getByRole('button', { name: 'Log Out' }).click();
  await page.getByRole('button', { name: 'Play as Guest' }).waitFor();
  await forget();
  await page.getByRole('button', { name: 'Play as Guest' }).waitFor();
});

it('lets a suspended player back in when the suspension ends, and opens home only once', async () => {
  const { id, page } = await newGuest(game);
  const suspend = (suspended: boolean) =>
    game.documents((documents) => documents.update(['users', id], [[['suspended'], suspended]]));
  const opened = (name: string) =>
    game.server.services.events.copyOf(id, 1000, 0).filter(([, event]) => event.name === name).length;
  suspend(true);
  await page.getByText('Account Suspended').waitFor();
  const before = opened('home_screen');
  suspend(false);
  // The first home may still be leaving.
  await page.getByRole('button', { name: 'open the shop' }).last().click();
  await expect.poll(() => opened('shop_view')).toBeGreaterThan(0);
  expect(opened('home_screen') - before).toBe(1);
});

it('shows a banner for a new drawing on any page, which opens it', async () => {
  const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
  const { page } = bo;
  await page.getByRole('button', { name: 'open the shop' }).first().click();
  await page.locator('[data-route="/shop"]').waitFor();
  sendDrawing(game, ada, bo);
  await tapAtOnce(page, '[role=status] button', 'PLAY');
  await page.getByText('You are guessing').waitFor();
  await page.getByText('Sent you a drawing!').waitFor({ state: 'detached' });
});

it('asks for a name once, after the first drawing, and gives coins for the ad’s stand-in', async () => {
  const { id, page } = await newGuest(game);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  game.documents((documents) => documents.update(['users', id], [[['stats', 'drawings'], 1]]));
  await page.evaluate(() => localStorage.removeItem('CapacitorStorage.show_add_profile_details'));
  await page.reload();
  await page.getByRole('textbox', { name: 'Name' }).waitFor();
  // The phone closes the game while the player takes a photo.
  await page.reload();
  await page.getByRole('textbox', { name: 'Name' }).fill('Ada');
  await button('Continue').click();
  await button('SHOP').click();
  await page.getByRole('button', { name: /^Watch/ }).click();
  await page.getByText('Pencilo is napping').waitFor();
  await button('OKAY').click();
  await page.getByText('Again in').waitFor();
  expect(game.documents((documents) => documents.get(['users', id]))).toMatchObject({ display_name: 'Ada' });
  await page.getByRole('button', { name: '120 coins' }).first().waitFor();
});

it('copies an invitation where the browser offers no other apps and refuses the clipboard', async () => {
  const { page } = await newGuest(game);
  await page.evaluate(() => {
    Object.defineProperty(navigator, 'share', { value: undefined });
    Clipboard.prototype.writeText = () => Promise.reject(new Error('Refused'));
  });
  await page.getByRole('button', { name: 'New game' }).click();
  await page.getByRole('button', { name: 'INVITE', exact: true }).click();
  await page.getByText('Invitation copied').waitFor();
  const field = page.getByRole('searchbox', { name: 'Search Friends' });
  await field.press('ControlOrMeta+V');
  expect(await field.inputValue()).toMatch(/^Hey!/);
});
