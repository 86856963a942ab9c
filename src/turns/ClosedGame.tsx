import { useRef } from 'react';
import type { GameModel } from '../data/games/GameModel';
import { turnOutcomeTexts } from '../data/games/TurnOutcome';
import type { DrawRoundView } from '../drawing/DrawRound';
import { useBloc } from '../state/useBloc';
import { TurnOverPopup } from './TurnOverPopup';

interface ClosedGameProps {
  readonly game: GameModel;
  /** Returns false once the game no longer waits for this turn. */
  readonly isWanted: () => boolean;
  readonly round?: DrawRoundView;
  readonly onLeave: () => void;
}

/**
 * Tells a player in the middle of a turn that there is nothing left to play: the game has ended, for example because the
 * opponent left, or the player has made this move on another phone.
 */
export function ClosedGame({ game, isWanted, round, onLeave }: ClosedGameProps) {
  const first = useRef<'gone' | 'blocked' | 'movedOn'>(undefined);
  const latest = useBloc(game, () => game.closedBecause ?? (isWanted() ? undefined : 'movedOn'));
  first.current ??= latest;
  const reason = first.current;
  if (!reason) return null;
  const hasMovedOn = reason === 'movedOn';
  const waits = hasMovedOn && round?.controller.hasDrawingStrokes && 'Your drawing waits for your next turn.';
  return (
    <TurnOverPopup
      title="Oh no!"
      message={[turnOutcomeTexts[reason], waits].filter(Boolean).join(' ')}
      // A drawing that waits needn't be saved.
      round={hasMovedOn ? undefined : round}
      onLeave={onLeave}
    />
  );
}
