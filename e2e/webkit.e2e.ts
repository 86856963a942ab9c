import { afterAll, beforeAll, expect, it } from 'vitest';
import { type OpenGame, openGame } from './support/openGame';
import { hasWebKit, WebKitPhone } from './support/WebKitPhone';

let game: OpenGame;
let phone: WebKitPhone;
beforeAll(async () => {
  if (!hasWebKit) return;
  game = await openGame();
  phone = await WebKitPhone.open(game.url);
});
afterAll(async () => {
  phone?.close();
  await game?.close();
});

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
