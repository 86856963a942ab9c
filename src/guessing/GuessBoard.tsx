import { GuessingHeader } from '../ui/frame/HeaderPill';
import { ellipsize } from '../ui/text';
import { CoachHand } from './board/CoachHand';
import type { GuessRoundView } from './GuessRound';
import { RoundBoard } from './RoundBoard';

/** What a coach shows on the board. */
export interface GuessCoachMarks {
  /** A hand points to the letters. */
  readonly hand: boolean;
  /** The boosts are pointed out. */
  readonly nudge: boolean;
}

interface GuessBoardProps {
  readonly round: GuessRoundView;
  readonly artistName: string;
  readonly onClose: () => void;
  readonly coach?: GuessCoachMarks;
}

const maxNameLength = 15;

/** The guess of another player's drawing. */
export function GuessBoard({ round, artistName, onClose, coach }: GuessBoardProps) {
  return (
    <RoundBoard
      round={round}
      title={
        <GuessingHeader
          before="You are guessing"
          name={`${ellipsize(artistName, maxNameLength)}'s`}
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
