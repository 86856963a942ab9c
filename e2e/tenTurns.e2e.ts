import { readFileSync, rmSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { Timestamp } from '../src/backend/Timestamp';
import { finishedGuess, sentDrawing, watchedPlayback } from '../src/data/games/turnRules';
import { defaultPlayerInventory, ShopCatalog } from '../src/data/inventory/ShopCatalog';
import { actionXp, LevelRewardTable } from '../src/data/progression/LevelRewardTable';
import type { Fields } from '../src/records/fields';
import { type GameData, newGameData, readGameData } from '../src/records/GameData';
import { readPlayerInventory } from '../src/records/PlayerInventory';
import type { Word } from '../src/records/Word';
import { type OpenGame, openGame } from './support/openGame';
import { type GuestPlayer, newGuest, pickWord, sketch, startGameWith } from './support/players';
import { button, fastForwardUntil, finishAnimations, newestWord, solve, takeClock } from './support/turns';

const difficulties = ['Easy', 'Medium', 'Hard'] as const;

const readJson = (file: string) =>
  JSON.parse(readFileSync(new URL(`../assets/data/${file}.json`, import.meta.url), 'utf8'));

/** Plays the same game with the rules alone, to compare the results. */
class RuleBook {
  game: GameData;
  readonly coins: Record<string, number> = {};
  private readonly levels = LevelRewardTable.fromJson(readJson('progression_config'));
  private readonly standings: Record<string, { level: number; xp: number }> = {};

  constructor(startCoins: number, players: readonly [string, string]) {
    this.game = newGameData(...players, 'manual');
    for (const id of players) {
      this.coins[id] = startCoins;
      this.standings[id] = { level: 1, xp: 0 };
    }
  }

  draws(player: string, word: Word): void {
    this.game = sentDrawing(this.game, player, word.word, Timestamp.now())!;
    this.gainXp(player, 'draw', word);
  }

  guesses(player: string, word: Word, guessed: boolean): void {
    this.game = finishedGuess(this.game, player, guessed, Timestamp.now())!;
    if (!guessed) return;
    this.coins[player]! += word.coinReward;
    this.gainXp(player, 'guess', word);
  }

  watches(player: string, word: Word, guessed: boolean): void {
    this.game = watchedPlayback(this.game, player, Timestamp.now())!;
    if (guessed) this.coins[player]! += word.coinReward;
  }

  private gainXp(player: string, did: 'draw' | 'guess', { difficulty }: Word): void {
    const standing = this.standings[player]!;
    const { levels } = this;
    standing.xp += actionXp[`${did}${difficulties.find((name) => name.toLowerCase() === difficulty)!}`];
    if (!levels.completes(standing.level, standing.xp)) return;
    standing.xp -= levels.threshold(standing.level);
    this.coins[player]! += levels.reward(standing.level).coin;
    standing.level += 1;
  }
}

let open: OpenGame;
let ada: GuestPlayer;
let bo: GuestPlayer;
let rules: RuleBook;
/** Result of the last guess, which its artist hasn't watched yet. */
let unwatched: { word: Word; guessed: boolean } | undefined;

beforeAll(async () => {
  rmSync(screens, { recursive: true, force: true });
  open = await openGame();
  [ada, bo] = await Promise.all([newGuest(open), newGuest(open)]);
  for (const { page } of [ada, bo]) await takeClock(page);
  const { coins } = await defaultPlayerInventory(new ShopCatalog(async (file) => readJson(file)));
  rules = new RuleBook(coins, [ada.id, bo.id]);
});
afterAll(() => open?.close());

const screens = 'e2e/screens/turn';
const kept = new Set<string>();
/**
 * Saves a screenshot of each screen once, for a person to look at. Waits until animations have ended, or for `after`
 * milliseconds.
 */
async function keep(page: Page, name: string, after?: number): Promise<void> {
  if (kept.has(name)) return;
  kept.add(name);
  await (after ? page.waitForTimeout(after) : finishAnimations(page));
  await page.screenshot({ path: `${screens}/${String(kept.size).padStart(2, '0')} ${name}.png` });
}

const stored = <Value>(read: (fields: Fields) => Value, collection: string, id?: string): Value => {
  const found = open.documents((documents) => documents.query({ collection: [collection] }));
  return read(found.find((document) => !id || document.id === id)!.data!);
};
const storedGame = () => stored(readGameData, 'games_v1');

/** Picks a word, draws it, sends it and returns home. */
async function drawAndSend(player: GuestPlayer, turn: number, isOffline = false): Promise<void> {
  const { page } = player;
  await keep(page, 'words');
  await pickWord(player, difficulties[turn % 3]!);
  await keep(page, 'word to draw', 600);
  await page.clock.runFor(2000);
  await sketch(player);
  await keep(page, 'drawing');
  await page.context().setOffline(isOffline);
  await button(page, 'SEND').click();
  if (isOffline) {
    await page.getByText('Sending').waitFor();
    await keep(page, 'sending');
    await page.context().setOffline(false);
  }
  await page.getByText('Your drawing was sent to').waitFor({ state: 'attached' });
  rules.draws(player.id, newestWord(open));
  const okay = await fastForwardUntil(button(page, 'OKAY'));
  await keep(page, 'sent');
  await okay.click();
}

/** Goes from home to the opponent's drawing. Before that, the player may watch how their own drawing was guessed. */
async function openGuess(player: GuestPlayer, playback?: Playback): Promise<void> {
  const { page } = player;
  await keep(page, 'home');
  await page.getByRole('listitem').getByText('Your turn to guess').click();
  await keep(page, 'versus', 2200);
  if (playback) {
    await watch(player, playback);
    await button(page, /^GUESS( NOW)?$/).click();
  }
  await fastForwardUntil(page.getByText('You are guessing'));
  await page.clock.runFor(3000);
  await keep(page, 'guessing');
}

type Playback = 'WATCH PLAYBACK' | 'Skip Now';

async function watch({ id, page }: GuestPlayer, playback: Playback): Promise<void> {
  const choice = await fastForwardUntil(button(page, playback));
  await keep(page, 'guessed by the opponent');
  await choice.click();
  if (playback === 'WATCH PLAYBACK') await keep(page, 'playback', 2500);
  const { word, guessed } = unwatched!;
  rules.watches(id, word, guessed);
  const result = page.getByLabel(guessed ? 'Right guess' : 'Missed guess');
  await fastForwardUntil(result.getByRole('button'));
  await page.clock.runFor(3000);
  await keep(page, guessed ? 'right guess, for the artist' : 'missed guess, for the artist');
}

const solveWord = ({ page }: GuestPlayer) => solve(page, newestWord(open).word);

/** Returns a letter that is wrong in the first place, and that the other places don't need. */
async function wrongLetter({ page }: GuestPlayer, word: string): Promise<string> {
  const tiles = page.getByRole('button', { name: /^Letter .$/ });
  await tiles.first().waitFor();
  const letters = await tiles.allInnerTexts();
  for (const letter of word.slice(1)) letters.splice(letters.indexOf(letter), 1);
  return letters.find((letter) => letter !== word[0])!;
}

/** Goes from the end of a guess to the words for the next drawing. */
async function goOnToDraw({ id, page }: GuestPlayer, guessed = true): Promise<void> {
  const word = newestWord(open);
  rules.guesses(id, word, guessed);
  unwatched = { word, guessed };
  await expect.poll(() => storedGame().turn).toBe(id);
  const draw = await fastForwardUntil(button(page, 'DRAW'));
  await page.clock.runFor(3000);
  await keep(page, guessed ? 'right guess' : 'missed guess');
  await draw.click();
}

it('has the expected result after ten turns, in spite of reloads, a lost connection and a second phone', async () => {
  await startGameWith(ada, bo);

  await drawAndSend(ada, 1);
  await openGuess(bo);
  await solveWord(bo);
  await goOnToDraw(bo);

  // A wrong letter and a hint.
  await drawAndSend(bo, 2);
  await openGuess(ada, 'WATCH PLAYBACK');
  const { word } = newestWord(open);
  await button(ada.page, `Letter ${await wrongLetter(ada, word)}`)
    .first()
    .click();
  for (const letter of word.slice(1)) await button(ada.page, `Letter ${letter}`).first().click();
  await ada.page.clock.runFor(1000);
  await keep(ada.page, 'wrong letter');
  await button(ada.page, / in place 1$/).click();
  await button(ada.page, 'Hint, 3 left').click();
  await button(ada.page, 'Hint, 2 left').waitFor();
  await solveWord(ada);
  await goOnToDraw(ada);

  // A page reload in the middle of a guess.
  await drawAndSend(ada, 3);
  await openGuess(bo, 'Skip Now');
  await bo.page
    .getByLabel(/^Letter/)
    .first()
    .click();
  await bo.page.reload();
  await openGuess(bo);
  // The letter is still where it was before.
  await button(bo.page, / in place 1$/).click();
  await solveWord(bo);
  await goOnToDraw(bo);

  // The connection is lost before the drawing is sent.
  await drawAndSend(bo, 4, true);
  await openGuess(ada, 'Skip Now');
  await solveWord(ada);
  await goOnToDraw(ada);

  // A player gives up.
  await drawAndSend(ada, 5);
  await openGuess(bo, 'Skip Now');
  await button(bo.page, 'Close').click();
  const giveUp = button(bo.page, 'Give Up');
  await giveUp.waitFor();
  await keep(bo.page, 'giving up');
  await giveUp.click();
  await goOnToDraw(bo, false);

  // Both phones of one player show the drawing. One of them guesses it.
  await drawAndSend(bo, 6);
  const storageState = await ada.page.context().storageState();
  const second = { ...ada, page: await open.phone({ storageState }) };
  await takeClock(second.page);
  await openGuess(second, 'Skip Now');
  await openGuess(ada);
  await solveWord(ada);
  await expect.poll(() => storedGame().turn).toBe(ada.id);
  await second.page.getByText('This game has moved on.').waitFor();
  await keep(second.page, 'moved on');
  await second.page.context().close();
  await goOnToDraw(ada);

  for (const turn of [7, 8, 9, 10]) {
    const [artist, guesser] = turn % 2 ? [ada, bo] : [bo, ada];
    await drawAndSend(artist, turn);
    await openGuess(guesser, 'Skip Now');
    await solveWord(guesser);
    await goOnToDraw(guesser);
  }
  await button(ada.page, 'Back').click();
  await bo.page.getByRole('tab', { name: 'THEIR TURNS' }).click();
  await bo.page.getByRole('listitem').getByText('Their turn to draw').click();
  await watch(bo, 'WATCH PLAYBACK');
  await button(bo.page, 'HOME').click();

  const { streak, maxStreak, turn } = rules.game;
  expect(storedGame()).toMatchObject({ streak, maxStreak, turn });
  for (const { id, page } of [ada, bo]) {
    const coins = rules.coins[id];
    expect(stored(readPlayerInventory, 'inventory', id).coins).toBe(coins);
    await button(page, `${coins} coins, open the shop`).waitFor();
  }
});
