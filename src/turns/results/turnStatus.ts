import type { GameModel } from '../../data/games/GameModel';
import type { TurnCardTexts } from '../../ui/celebration/ResultTurnCard';
import { ellipsize, isolateName } from '../../ui/text';

type Game = Pick<GameModel, 'game' | 'playerId' | 'opponentName' | 'isMyTurn' | 'myCanvasState'>;

/** Returns message and button for what follows a right guess. */
export function turnCardTexts(game: Game, isArtist: boolean): TurnCardTexts {
  const name = isolateName(ellipsize(game.opponentName, 20));
  if (!isArtist && game.game?.canvasData[game.playerId]?.state === 'guess') {
    return { message: `Wait for ${name} to guess\n your drawing`, label: 'OKAY' };
  }
  switch (game.myCanvasState) {
    case 'guess':
      return { message: `${name} sent you a drawing`, label: 'GUESS NOW' };
    case 'playback':
      return { message: `${name} took a guess at your drawing`, label: 'WATCH' };
    case 'wait':
      return { message: '', label: 'HOME' };
    default:
      return { message: 'Now your turn to draw!', label: 'DRAW' };
  }
}

export interface ResultTurnStatus extends TurnCardTexts {
  /** True if the player draws next, and may also leave that for later. */
  readonly drawsNext: boolean;
}

/** Returns message and button for what follows a missed guess. */
export function missedResultTurnStatus(game: Game): ResultTurnStatus {
  const name = isolateName(ellipsize(game.opponentName, 22));
  const state = game.myCanvasState;
  if (state === 'playback') {
    return { message: `${name} took a guess at your drawing`, label: 'WATCH', drawsNext: false };
  }
  if (game.isMyTurn && state === 'draw') {
    return { message: "Now it's your turn to draw", label: 'DRAW', drawsNext: true };
  }
  if (game.isMyTurn && state === 'guess') {
    return { message: ` ${name} sent you a drawing`, label: 'GUESS', drawsNext: false };
  }
  return { message: `Wait for ${name}'s  turn to draw`, label: 'HOME', drawsNext: false };
}
