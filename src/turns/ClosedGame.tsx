import type { GameModel } from '../data/games/GameModel';
import { turnOutcomeTexts } from '../data/games/TurnOutcome';
import type { DrawRoundView } from '../drawing/DrawRound';
import { useBloc } from '../state/useBloc';
import { TurnOverPopup } from './TurnOverPopup';

interface ClosedGameProps {
  readonly game: GameModel;
  readonly round?: DrawRoundView;
  readonly onLeave: () => void;
}

/** Tells a player in the middle of a turn that the game has ended, for example because the opponent left. */
export function ClosedGame({ game, round, onLeave }: ClosedGameProps) {
  const reason = useBloc(game, () => game.closedBecause);
  return (
    reason && (
      <TurnOverPopup title="Oh no!" message={turnOutcomeTexts[reason]} round={round} onLeave={onLeave} />
    )
  );
}
