import { DrawingBoardView } from '../../drawing/DrawingBoardView';
import { CoachHand } from '../../guessing/board/CoachHand';
import { GuessBoardBody } from '../../guessing/board/GuessBoardBody';
import { useOwnedBoosts } from '../../guessing/board/useOwnedBoosts';
import { useBloc } from '../../state/useBloc';
import { GuessingHeader } from '../../ui/frame/HeaderPill';
import { ellipsize } from '../../ui/text';
import type { GuessBloc } from './GuessBloc';

interface GuessBoardProps {
  readonly bloc: GuessBloc;
  readonly onClose: () => void;
}

const longestName = 15;

/** The drawing with its letters and boosts. */
export function GuessBoard({ bloc, onClose }: GuessBoardProps) {
  const isChoosing = useBloc(bloc, ({ type }) => type === 'chooseSlot');
  const opponentName = useBloc(bloc.game, () => bloc.game.opponentName);
  const coach = useBloc(bloc.coach);
  const owned = useOwnedBoosts();
  return (
    <GuessBoardBody
      stage={bloc.stage}
      title={
        <GuessingHeader
          before="You are guessing"
          name={`${ellipsize(opponentName, longestName)}'s`}
          after="drawing"
        />
      }
      drawing={(size) => <DrawingBoardView board={bloc.replay} {...size} />}
      owned={owned}
      onTapPoolTile={(index) => bloc.add({ type: 'GuessPlaceLetterEvent', index })}
      onTapSlot={(slot) => bloc.add({ type: 'GuessRecallLetterEvent', slot })}
      onDropTile={(from, to) => bloc.add({ type: 'GuessSwapTilesEvent', from, to })}
      onShuffle={() => bloc.add({ type: 'GuessShuffleEvent' })}
      onRecall={() => bloc.add({ type: 'GuessRecallAllEvent' })}
      onBoost={(boost) => bloc.add({ type: 'GuessBoostEvent', boost })}
      onFastForward={() => bloc.add({ type: 'GuessFastForwardEvent' })}
      onClose={onClose}
      onChooseSlot={isChoosing ? (slot) => bloc.add({ type: 'GuessBoostSlotEvent', slot }) : undefined}
      onNudgeOff={coach.nudge ? () => bloc.add({ type: 'GuessNudgeOffEvent' }) : undefined}
      coach={coach.hand && <CoachHand />}
    />
  );
}
