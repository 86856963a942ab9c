import { expect, test } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import type { CanvasState } from '../../records/CanvasData';
import { eitherTurn, type GameData, newGameData } from '../../records/GameData';
import { canvasStateOf, finishedGuess, isTurnOf, sentDrawing, watchedPlayback } from './turnRules';

const now = Timestamp.fromMillis(0);
const players = ['ada', 'bo'] as const;
type Player = (typeof players)[number];

function gameWith(ada: CanvasState, bo: CanvasState, turn: string, streak = 0, maxStreak = 0): GameData {
  const game = newGameData('ada', 'bo', 'friends');
  const canvas = (id: Player, state: CanvasState) => ({ ...game.canvasData[id]!, state });
  return { ...game, turn, streak, maxStreak, canvasData: { ada: canvas('ada', ada), bo: canvas('bo', bo) } };
}

/** A game with the screen that each player has open. Screens stay open while the other player makes moves. */
interface Moment {
  game: GameData;
  open: Partial<Record<Player, CanvasState>>;
}

function finish(game: GameData, player: Player, screen: CanvasState): GameData | undefined {
  if (screen === 'draw') return sentDrawing(game, player, 'drawing', now);
  if (screen === 'guess') return finishedGuess(game, player, true, now);
  return watchedPlayback(game, player, now);
}

const keyOf = ({ game, open }: Moment) =>
  [game.turn, ...players.map((id) => `${game.canvasData[id]?.state}>${open[id] ?? ''}`)].join(' ');

test('a game can continue from every state that two players can reach, in whatever order their moves arrive', () => {
  const starts = [gameWith('draw', 'wait', 'ada'), gameWith('guess', 'guess', eitherTurn)];
  const waiting: Moment[] = starts.map((game) => ({ game, open: {} }));
  const seen = new Set<string>();
  const mustMove: string[] = [];
  for (let moment = waiting.pop(); moment; moment = waiting.pop()) {
    const key = keyOf(moment);
    if (seen.has(key)) continue;
    seen.add(key);
    const { game, open } = moment;
    if (players.every((player) => !open[player] && canvasStateOf(game, player) === 'wait'))
      mustMove.push(key);
    for (const player of players) {
      const screen = open[player];
      if (screen) {
        const next = finish(game, player, screen);
        expect(next, `${player} loses a finished ${screen} in ${key}`).toBeDefined();
        waiting.push({ game: next!, open: { ...open, [player]: undefined } });
      } else if (canvasStateOf(game, player) !== 'wait') {
        waiting.push({ game, open: { ...open, [player]: canvasStateOf(game, player) } });
      }
    }
  }
  expect(mustMove).toEqual([]);
  expect(seen.size).toBeGreaterThan(20);
});

test.each([
  [true, 4, 4, 5, 5],
  [true, 1, 7, 2, 7],
  [false, 7, 9, 0, 9],
])(
  'a guess (right: %s) turns streak %i of at most %i into %i of at most %i',
  (right, streak, max, next, nextMax) => {
    const game = finishedGuess(gameWith('guess', 'wait', 'bo', streak, max), 'bo', right, now);
    expect(game).toMatchObject({ streak: next, maxStreak: nextMax, turn: 'bo' });
    expect(canvasStateOf(game, 'ada')).toBe('playback');
    expect(canvasStateOf(game, 'bo')).toBe('draw');
  },
);

test("after a guess it is the opponent's turn if the player's own drawing is still unguessed", () => {
  const game = finishedGuess(gameWith('guess', 'guess', eitherTurn), 'bo', true, now)!;
  expect(game.turn).toBe('ada');
  expect(game.canvasData.bo?.state).toBe('guess');
});

test('moves that do not fit the game are refused', () => {
  const drawing = gameWith('draw', 'wait', 'ada');
  expect(sentDrawing(drawing, 'bo', 'd', now)).toBeUndefined();
  expect(finishedGuess(drawing, 'bo', true, now)).toBeUndefined();
  expect(watchedPlayback(drawing, 'ada', now)).toBeUndefined();
  expect(sentDrawing({ ...drawing, status: 'blocked' }, 'ada', 'd', now)).toBeUndefined();
  const sent = sentDrawing(drawing, 'ada', 'd', now)!;
  expect(sent.canvasData.ada).toMatchObject({ state: 'guess', currentDrawingKey: 'd' });
  expect(sentDrawing(sent, 'ada', 'd2', now)).toBeUndefined();
  expect(isTurnOf(undefined, 'ada')).toBe(false);
});
