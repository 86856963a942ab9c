import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from 'vitest';
import { type OpenGame, openGame } from './support/openGame';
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

it.runIf(hasWebKit)('shows a new player in WebKit how to start a game', async () => {
  game.server.services.config.set({ ftue_skip_enabled: true });
  await phone.tap(/^Play as Guest$/);
  await phone.tap(/^Skip Practice$/);
  await phone.tap(/^Start a new game$/);
  await phone.find(/^RANDOM$/);
});
