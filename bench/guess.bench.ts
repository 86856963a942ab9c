import type { Page } from 'playwright-core';
import { type OpenGame, openGame } from '../e2e/support/openGame';
import { type GuestPlayer, newGuest } from '../e2e/support/players';
import { Timestamp } from '../src/backend/Timestamp';
import { sentDrawing } from '../src/data/games/turnRules';
import { gameDrawingToMap } from '../src/records/DrawingData';
import { gameDataToJson, newGameData } from '../src/records/GameData';
import { newUuid } from '../src/records/uuid';
import { newWord } from '../src/records/Word';
import { drawForAMinute } from './drawForAMinute';
import type { Report } from './run';
import { middleOf, type Point, tap } from './tap';
import { reportFrame, watchFrames } from './watchFrames';

const word = 'MOUSTACHE';
const rounds = 3;
/** Milliseconds from the last letter until the button to go on shows. */
const celebration = 17_000;

const stages = [
  'the replay of a busy drawing',
  'tiles dragged beside it',
  'from the first letter through the celebration',
  'how it was guessed',
  'giving up',
] as const;
type Stage = (typeof stages)[number];

/** Measures whether a guess runs smoothly on a slow phone, from the start of the replay to the button to go on. */
export async function run(report: Report): Promise<void> {
  const game = await openGame();
  const slowest = Object.fromEntries(stages.map((stage) => [stage, []])) as unknown as Record<
    Stage,
    number[]
  >;
  try {
    const wayOut = await placesToGiveUp(game);
    for (let round = 0; round < rounds; round++) {
      await playTurn(game, (stage, frame) => slowest[stage].push(frame));
      slowest['giving up'].push(await giveUp(game, wayOut));
    }
  } finally {
    await game.close();
  }
  for (const stage of stages) {
    // Takes the smoother round, since other programs on the computer can slow one down. So can the browser's garbage
    // collection half a minute after the page has loaded: if it comes in each round, the celebration takes 80 to 90 ms.
    const frame = Math.min(...slowest[stage]);
    reportFrame(report, stage, frame);
  }
}

async function playTurn(game: OpenGame, tell: (stage: Stage, frame: number) => void): Promise<void> {
  const [artist, guesser] = await Promise.all([newGuest(game), newGuest(game)]);
  sendBusyDrawing(game, artist, guesser);
  const { page } = guesser;
  await page.getByRole('button', { name: /Your turn to guess/ }).click();
  await page.getByText('You are guessing').waitFor();
  await page.waitForTimeout(1000);
  const frames = await watchFrames(page);
  await page.waitForTimeout(8000);
  tell('the replay of a busy drawing', await frames());

  const tiles = await placesToDrag(page);
  await frames();
  await dragAround(page, tiles);
  tell('tiles dragged beside it', await frames());

  await page.getByRole('button', { name: 'Take all letters back' }).click();
  await page.waitForTimeout(1000);
  const letters = await placesOfLetters(page);
  await frames();
  await solve(page, letters);
  await page.waitForTimeout(celebration);
  tell('from the first letter through the celebration', await frames());

  await artist.page.getByRole('tab', { name: 'THEIR TURNS' }).click();
  await artist.page.getByRole('button', { name: /turn to/ }).click();
  await artist.page.getByRole('button', { name: 'WATCH PLAYBACK' }).waitFor();
  await artist.page.waitForTimeout(1000);
  const playback = await watchFrames(artist.page);
  await artist.page.getByRole('button', { name: 'WATCH PLAYBACK' }).click();
  await artist.page.waitForTimeout(8000);
  tell('how it was guessed', await playback());
  for (const player of [artist, guesser]) await player.page.context().close();
}

/** Gives up a guess: measures the question before it and the result after it. */
async function giveUp(game: OpenGame, wayOut: readonly Point[]): Promise<number> {
  const { page, close } = await openGuess(game);
  await page.waitForTimeout(4000);
  const frames = await watchFrames(page);
  for (const place of wayOut) {
    await tap(page, place);
    await page.waitForTimeout(1000);
  }
  await page.waitForTimeout(7000);
  const frame = await frames();
  await close();
  return frame;
}

/** Looks for the buttons on another phone, since they show faster on a phone that has already shown them. */
async function placesToGiveUp(game: OpenGame): Promise<Point[]> {
  const { page, close } = await openGuess(game);
  const leave = page.getByRole('button', { name: 'Close', exact: true });
  const first = await middleOf(leave);
  await leave.click();
  await page.waitForTimeout(1000);
  const second = await middleOf(page.getByRole('button', { name: 'Give Up', exact: true }));
  await close();
  return [first, second];
}

async function openGuess(game: OpenGame): Promise<{ page: Page; close: () => Promise<void> }> {
  const [artist, guesser] = await Promise.all([newGuest(game), newGuest(game)]);
  sendBusyDrawing(game, artist, guesser);
  const { page } = guesser;
  await page.getByRole('button', { name: /Your turn to guess/ }).click();
  await page.getByText('You are guessing').waitFor();
  const close = async () => {
    for (const player of [artist, guesser]) await player.page.context().close();
  };
  return { page, close };
}

function sendBusyDrawing(game: OpenGame, artist: GuestPlayer, guesser: GuestPlayer): void {
  const { drawing } = drawForAMinute();
  const id = newUuid();
  const now = Timestamp.now();
  const started = newGameData(artist.id, guesser.id, 'friends');
  const sent = sentDrawing(started, artist.id, id, now)!;
  const about = { ...newWord(), word, coinReward: 10 };
  const meta = { ...drawing.meta, word: about, createdAt: now, endedAt: now };
  game.documents((documents) => {
    documents.set(
      ['drawings_v3', id],
      gameDrawingToMap({ ...drawing, id, meta, gameId: sent.id, playerId: artist.id }),
    );
    documents.set(['games_v1', sent.id], gameDataToJson(sent));
  });
}

/** Returns fixed positions to press, since looking for elements during the measurement would slow down the page. */
async function placesToDrag(page: Page): Promise<{ answer: Point; tiles: Point[] }> {
  const tiles = page.getByRole('button', { name: /^Letter/ });
  return {
    answer: await middleOf(page.getByRole('region', { name: 'Your answer' })),
    tiles: await Promise.all([0, 3, 7, 10].map((index) => middleOf(tiles.nth(index)))),
  };
}

async function dragAround(
  page: Page,
  { answer, tiles }: { readonly answer: Point; readonly tiles: readonly Point[] },
): Promise<void> {
  for (const [round, from] of tiles.entries()) {
    const to = { x: answer.x + (round - 1) * 40, y: answer.y };
    await page.mouse.move(from.x, from.y);
    await page.mouse.down();
    for (let step = 1; step <= 40; step++) {
      const way = step / 40;
      await page.mouse.move(from.x + (to.x - from.x) * way, from.y + (to.y - from.y) * way);
      await page.waitForTimeout(8);
    }
    await page.mouse.up();
    await page.waitForTimeout(200);
  }
}

async function solve(page: Page, places: readonly Point[]): Promise<void> {
  for (const place of places) {
    await tap(page, place);
    await page.waitForTimeout(120);
  }
}

/** Returns the positions of the word's letters in the pool, in the order of the word. */
async function placesOfLetters(page: Page): Promise<Point[]> {
  const used = new Map<string, number>();
  const places: Point[] = [];
  for (const letter of word) {
    const index = used.get(letter) ?? 0;
    used.set(letter, index + 1);
    const tile = page.getByRole('button', { name: `Letter ${letter}`, exact: true }).nth(index);
    places.push(await middleOf(tile));
  }
  return places;
}
