import type { GameModel } from '../../data/games/GameModel';
import { turnOutcomeTexts } from '../../data/games/TurnOutcome';
import type { DrawRoundView } from '../../drawing/DrawRound';
import { useBloc } from '../../state/useBloc';
import { AppPopup } from '../../ui/overlays/AppPopup';
import { PopupHere } from '../../ui/overlays/PopupHere';

interface ClosedGameProps {
  readonly game: GameModel;
  readonly round: DrawRoundView;
  readonly onLeave: () => void;
}

/** Tells a player who is drawing as soon as there is nobody left to send it to. What is drawn can be kept. */
export function ClosedGame({ game, round, onLeave }: ClosedGameProps) {
  const reason = useBloc(game, () => game.closedBecause);
  if (!reason) return null;
  const save = { label: 'Save it', run: () => round.add({ type: 'SendDrawingEvent' }) };
  const leave = {
    label: 'Leave',
    run: () => {
      round.add({ type: 'QuitDrawingEvent' });
      onLeave();
    },
  };
  const [first, second] = round.controller.hasDrawingStrokes ? [save, leave] : [leave];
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
