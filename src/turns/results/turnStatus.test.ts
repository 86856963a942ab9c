import { EMPTY } from 'rxjs';
import { expect, test } from 'vitest';
import { GameModel } from '../../data/games/GameModel';
import type { CanvasState } from '../../records/CanvasData';
import { newGameData } from '../../records/GameData';
import { missedResultTurnStatus, turnCardTexts } from './turnStatus';

function gameWith(mine: CanvasState, theirs: CanvasState, turn: string): GameModel {
  const game = newGameData('me', 'them', 'random');
  const canvasData = {
    me: { ...game.canvasData.me!, state: mine },
    them: { ...game.canvasData.them!, state: theirs },
  };
  return new GameModel('me', { ...game, canvasData, turn }, () => EMPTY);
}

test.each<[CanvasState, CanvasState, string, missed: string, guesser: string, artist: string]>([
  ['draw', 'playback', 'me', 'DRAW', 'DRAW', 'DRAW'],
  ['wait', 'guess', 'me', 'GUESS', 'GUESS NOW', 'GUESS NOW'],
  // In a random match the opponent may have guessed in the meantime.
  ['playback', 'playback', 'me', 'WATCH', 'WATCH', 'WATCH'],
  ['guess', 'playback', 'them', 'HOME', 'OKAY', 'HOME'],
  ['wait', 'draw', 'them', 'HOME', 'HOME', 'HOME'],
])('with my board at %s, theirs at %s and the turn of %s', (mine, theirs, turn, missed, guesser, artist) => {
  const game = gameWith(mine, theirs, turn);
  const shown = [missedResultTurnStatus(game), turnCardTexts(game, false), turnCardTexts(game, true)];
  expect(shown.map(({ label }) => label)).toEqual([missed, guesser, artist]);
});
