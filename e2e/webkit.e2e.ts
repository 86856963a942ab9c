import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from 'vitest';
import { type OpenGame, openGame } from './support/openGame';
import { storedColors, turnedPhoto } from './support/photos';
import { hasWebKit, WebKitPhone } from './support/WebKitPhone';

let game: OpenGame;
let phone: WebKitPhone;
beforeAll(async () => {
  if (hasWebKit) game = await openGame();
});
beforeEach(async () => {
  if (hasWebKit) phone = await WebKitPhone.open(game.url);
});
afterEach(() => phone?.close());
afterAll(() => game?.close());

it.runIf(hasWebKit)('plays in WebKit from the first screen to the first drawing sent', async () => {
  await phone.tap(/^Play as Guest$/);
  await phone.tap(/^PLAY$/);
  await phone.find(/HOUSE/);
  expect(await phone.contrast('[data-route]:last-child header h1')).toBeGreaterThan(20);
  await phone.tap(/HOUSE/);
  await phone.read('Pick the size of');
  await phone.tap(/^Pen size 3$/);
  await phone.read('Pick a color');
  await phone.tap(/^Blue$/);
  await phone.tap(/^Start drawing$/);
  await phone.drawOn(/^Drawing canvas$/);
  await phone.tap(/^SEND$/);
  await phone.find(/^OKAY$/);
});

it.runIf(hasWebKit)('shows a newcomer in WebKit how to start a game, and cuts their photo', async () => {
  game.server.services.config.set({ ftue_skip_enabled: true });
  // What the driver runs on the page counts as a tap, and the game should start without one.
  await delay(1500);
  await phone.tap(/^Play as Guest$/);
  await phone.tap(/^Skip Practice$/);
  await phone.tap(/^Start a new game$/);
  await phone.find(/^RANDOM$/);

  await phone.tap(/^Close$/);
  // Sooner, Back would close the sheet.
  await phone.find(/^PROFILE$/);
  await phone.back();
  await phone.read('Exit Game?');
  // Nothing is tapped between the two.
  await phone.back();
  await phone.tap(/^PROFILE$/);
  await phone.tap(/^Change the photo$/);
  await phone.find(/^Choose Photo$/);
  const folder = await mkdtemp(join(tmpdir(), 'photo-'));
  const file = join(folder, 'photo.jpg');
  await writeFile(file, await turnedPhoto());
  await phone.choose(file);
  const users = () => game.documents((documents) => documents.query({ collection: ['users'] }));
  const colors = () => storedColors(game, users().find(({ data }) => data.photo)?.id ?? '');
  await expect.poll(colors).toEqual(['#f00', '#f00', '#00f', '#00f']);
  await rm(folder, { recursive: true });
});
