import type { GameData } from '../../records/GameData';
import { canvasStateOf, isTurnOf, opponentIdOf } from './turnRules';

/** Returns what a game is waiting for, as shown in lists. */
export function gameTurnText(game: GameData | undefined, playerId: string): string {
  const mine = canvasStateOf(game, playerId);
  const theirs = canvasStateOf(game, opponentIdOf(game, playerId));
  const isMyTurn = isTurnOf(game, playerId);
  if (isMyTurn && (mine === 'draw' || mine === 'guess')) return `Your turn to ${mine}`;
  if (!isMyTurn && (theirs === 'draw' || theirs === 'guess')) return `Their turn to ${theirs}`;
  if (mine === 'playback') return 'Your turn to guess';
  if (theirs === 'playback') return 'Their turn to guess';
  return "Let's play?";
}
