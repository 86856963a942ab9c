import { DrawingBoardView } from '../drawing/DrawingBoardView';
import { useBloc } from '../state/useBloc';
import { GuessingHeader } from '../ui/frame/HeaderPill';
import { ellipsize } from '../ui/text';
import { CoachHand } from './board/CoachHand';
import { GuessBoardBody } from './board/GuessBoardBody';
import { useOwnedBoosts } from './board/useOwnedBoosts';
import type { GuessRoundView } from './GuessRound';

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

const longestName = 15;

/** The drawing with its letters and boosts. */
export function GuessBoard({ round, artistName, onClose, coach }: GuessBoardProps) {
  const isChoosing = useBloc(round, ({ type }) => type === 'chooseSlot');
  const owned = useOwnedBoosts();
  return (
    <GuessBoardBody
      stage={round.stage}
      title={
        <GuessingHeader
          before="You are guessing"
          name={`${ellipsize(artistName, longestName)}'s`}
          after="drawing"
        />
      }
      drawing={(size) => <DrawingBoardView board={round.replay} {...size} />}
      owned={owned}
      onTapPoolTile={(index) => round.add({ type: 'GuessPlaceLetterEvent', index })}
      onTapSlot={(slot) => round.add({ type: 'GuessRecallLetterEvent', slot })}
      onDropTile={(from, to) => round.add({ type: 'GuessSwapTilesEvent', from, to })}
      onShuffle={() => round.add({ type: 'GuessShuffleEvent' })}
      onRecall={() => round.add({ type: 'GuessRecallAllEvent' })}
      onBoost={(boost) => round.add({ type: 'GuessBoostEvent', boost })}
      onFastForward={() => round.add({ type: 'GuessFastForwardEvent' })}
      onClose={onClose}
      onChooseSlot={isChoosing ? (slot) => round.add({ type: 'GuessBoostSlotEvent', slot }) : undefined}
      onNudgeOff={coach?.nudge ? () => round.add({ type: 'GuessNudgeOffEvent' }) : undefined}
      coach={coach?.hand && <CoachHand />}
    />
  );
}
