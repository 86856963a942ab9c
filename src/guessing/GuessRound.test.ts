import { expect, test, vi } from 'vitest';
import { type GameDrawing, newGameDrawing } from '../records/DrawingData';
import { newWord } from '../records/Word';
import { GuessRound } from './GuessRound';

const drawing: GameDrawing = {
  ...newGameDrawing('game', 'canvas', 'bo', { ...newWord(), word: 'CAT' }),
  commands: [{ type: 'penUp', timeDelta: 1 }],
};
const begin = () => new GuessRound(drawing, { pay: () => true, settle: () => ({ type: 'win' }) });

test('coming back to the app does not go on with a round behind a question', () => {
  const round = begin();
  const seen: string[] = [];
  round.events.subscribe(({ type }) => seen.push(type));
  round.add({ type: 'GuessPauseEvent', cover: 'question' });
  round.add({ type: 'GuessPauseEvent', cover: 'page' });
  round.add({ type: 'GuessResumeEvent', cover: 'page' });
  expect(seen).not.toContain('GuessResumeEvent');
  round.add({ type: 'GuessResumeEvent', cover: 'question' });
  expect(seen).toContain('GuessResumeEvent');
});

test('the drawing is not replayed behind news that come up together with the page', () => {
  let running = 0;
  vi.stubGlobal('requestAnimationFrame', () => ++running);
  vi.stubGlobal('cancelAnimationFrame', () => --running);
  const round = begin();
  round.add({ type: 'GuessPauseEvent', cover: 'news' });
  round.start();
  expect(running).toBe(0);
  round.add({ type: 'GuessResumeEvent', cover: 'news' });
  expect(running).toBe(1);
  vi.unstubAllGlobals();
});
