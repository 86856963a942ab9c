import { expect, test } from 'vitest';
import { newGameDrawing } from '../records/DrawingData';
import { newWord } from '../records/Word';
import { GuessRound } from './GuessRound';

test('coming back to the app does not go on with a round behind a question', () => {
  const drawing = newGameDrawing('game', 'canvas', 'bo', newWord());
  const round = new GuessRound(drawing, { pay: () => true, settle: () => ({ type: 'win' }) });
  const seen: string[] = [];
  round.events.subscribe(({ type }) => seen.push(type));
  round.add({ type: 'GuessPauseEvent', cover: 'question' });
  round.add({ type: 'GuessPauseEvent', cover: 'page' });
  round.add({ type: 'GuessResumeEvent', cover: 'page' });
  expect(seen).not.toContain('GuessResumeEvent');
  round.add({ type: 'GuessResumeEvent', cover: 'question' });
  expect(seen).toContain('GuessResumeEvent');
});
