import { useRef } from 'react';
import type { GameModel } from '../data/games/GameModel';
import { turnOutcomeTexts } from '../data/games/TurnOutcome';
import type { DrawRoundView } from '../drawing/DrawRound';
import { askToQuitDrawing } from '../drawScreen/askToQuitDrawing';
import { goHomeFromGame } from '../services/home/homeNavigation';
import { useUnfinishedTurn } from '../services/turns/unfinishedTurn';
import { useBloc } from '../state/useBloc';
import { TurnOverPopup } from './TurnOverPopup';

interface ClosedGameProps {
  readonly game: GameModel;
  /** Returns false once the game no longer waits for this turn. */
  readonly isWanted: () => boolean;
  readonly round?: DrawRoundView;
  /** Called before the player leaves, to save or delete what was played. */
  readonly onLeave?: () => void;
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
  const hasMovedOn = reason === 'movedOn';
  const isDrawn = round?.controller.hasDrawingStrokes;
  // Whatever opens now replaces this turn, without a question if nothing is lost.
  useUnfinishedTurn(undefined, !reason, ({ leave }) => {
    if (isDrawn && !hasMovedOn) return askToQuitDrawing(round, leave);
    onLeave?.();
    leave();
  });
  if (!reason) return null;
  const waits = hasMovedOn && isDrawn && 'Your drawing is saved for your next turn.';
  return (
    <TurnOverPopup
      title="Oh no!"
      message={[turnOutcomeTexts[reason], waits].filter(Boolean).join(' ')}
      // A drawing that waits needn't be saved.
      round={hasMovedOn ? undefined : round}
      onLeave={() => {
        onLeave?.();
        goHomeFromGame();
      }}
    />
  );
}
