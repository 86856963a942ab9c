import type { GameModel } from '../data/games/GameModel';
import { turnOutcomeTexts } from '../data/games/TurnOutcome';
import type { DrawRoundView } from '../drawing/DrawRound';
import { useBloc } from '../state/useBloc';
import { AppPopup } from '../ui/overlays/AppPopup';
import { PopupHere } from '../ui/overlays/PopupHere';

interface ClosedGameProps {
  readonly game: GameModel;
  /** Set on the drawing page, where the player may save the drawing before leaving. */
  readonly round?: DrawRoundView;
  readonly onLeave: () => void;
}

/** Tells a player in the middle of a turn that the game has ended, for example because the opponent left. */
export function ClosedGame({ game, round, onLeave }: ClosedGameProps) {
  const reason = useBloc(game, () => game.closedBecause);
  if (!reason) return null;
  const leave = { label: 'Leave', run: onLeave };
  const save = { label: 'Save it', run: () => round?.add({ type: 'SendDrawingEvent' }) };
  const [first, second] = round?.controller.hasDrawingStrokes ? [save, leave] : [leave];
  return (
    <PopupHere>
      <AppPopup
        title="Oh no!"
        message={turnOutcomeTexts[reason]}
        image="popup_sad"
        buttonLabel={first.label}
        onButton={first.run}
        secondaryLabel={second?.label}
        onSecondary={second?.run}
      />
    </PopupHere>
  );
}
