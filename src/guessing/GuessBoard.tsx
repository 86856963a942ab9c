import { GuessingHeader } from '../ui/frame/HeaderPill';
import { ellipsize, isolateName } from '../ui/text';
import { CoachHand } from './board/CoachHand';
import type { GuessRoundView } from './GuessRound';
import { RoundBoard } from './RoundBoard';

/** Hints that a tutorial shows on the board. */
export interface GuessCoachMarks {
  /** Shows a hand that points to the letters. */
  readonly hand: boolean;
  /** Points out the boosts. */
  readonly nudge: boolean;
}

interface GuessBoardProps {
  readonly round: GuessRoundView;
  readonly artistName: string;
  readonly onClose: () => void;
  readonly coach?: GuessCoachMarks;
}

const maxNameLength = 15;

/** The board on which a player guesses another player's drawing. */
export function GuessBoard({ round, artistName, onClose, coach }: GuessBoardProps) {
  return (
    <RoundBoard
      round={round}
      title={
        <GuessingHeader
          before="You are guessing"
          name={`${isolateName(ellipsize(artistName, maxNameLength))}'s`}
          after="drawing"
        />
      }
      onFastForward={() => round.add({ type: 'GuessFastForwardEvent' })}
      onClose={onClose}
      onNudgeOff={coach?.nudge ? () => round.add({ type: 'GuessNudgeOffEvent' }) : undefined}
      coach={coach?.hand && <CoachHand />}
    />
  );
}
