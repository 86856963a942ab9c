import { mayClaim } from '../../../data/groups/canvasRules';
import type { DrawRoundView } from '../../../drawing/DrawRound';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useUnfinishedTurn } from '../../../services/turns/unfinishedTurn';
import { useBloc } from '../../../state/useBloc';
import { TurnOverPopup } from '../../../turns/TurnOverPopup';
import type { CanvasTurn, CanvasTurnState } from './CanvasTurn';

type Loss = 'free' | 'taken' | 'sentElsewhere';

function lossOf(state: CanvasTurnState): Loss | undefined {
  if (state.type !== 'lost') return undefined;
  const { slot } = state;
  if (mayClaim(slot)) return 'free';
  return slot.state === 'guess' && slot.turn === service(OwnPlayer).playerId ? 'sentElsewhere' : 'taken';
}

const texts: Readonly<Record<Loss, readonly [title: string, message: string]>> = {
  free: ['Your turn is over', 'This canvas is still free, so you can keep drawing.'],
  taken: ['Your turn is over', 'Somebody else has taken this canvas.'],
  sentElsewhere: ['Already sent', 'You sent a drawing to this canvas from your other phone.'],
};

interface LostTurnProps {
  readonly turn: CanvasTurn;
  /** Set on the drawing page, where the player may save the drawing. */
  readonly round?: DrawRoundView;
}

/** Tells the player that the turn has ended, and offers to claim the canvas again, save the drawing or leave. */
export function LostTurn({ turn, round }: LostTurnProps) {
  const loss = useBloc(turn, lossOf);
  // Whatever opens now replaces this turn without a question, unless there is a drawing to save.
  useUnfinishedTurn(undefined, !loss || round?.controller.hasDrawingStrokes === true);
  if (!loss) return null;
  const [title, message] = texts[loss];
  return (
    <TurnOverPopup
      key={loss}
      title={title}
      message={message}
      round={round}
      onTakeBack={loss === 'free' ? () => turn.add({ type: 'GroupClaimAgainEvent' }) : undefined}
      onLeave={() => turn.add({ type: 'GroupLeaveCanvasEvent' })}
    />
  );
}
