import type { ComponentProps } from 'react';
import { DrawingBoardView } from '../drawing/DrawingBoardView';
import { useBloc } from '../state/useBloc';
import { GuessBoardBody } from './board/GuessBoardBody';
import { useOwnedBoosts } from './board/useOwnedBoosts';
import type { GuessRoundView } from './GuessRound';

type Around = 'title' | 'divider' | 'clues' | 'coach' | 'onFastForward' | 'onClose' | 'onNudgeOff';

interface RoundBoardProps extends Pick<ComponentProps<typeof GuessBoardBody>, Around> {
  readonly round: GuessRoundView;
}

/** A round's drawing with its letters and boosts. Each setting adds what else it needs. */
export function RoundBoard({ round, ...around }: RoundBoardProps) {
  const isChoosing = useBloc(round, ({ type }) => type === 'chooseSlot');
  const owned = useOwnedBoosts();
  return (
    <GuessBoardBody
      stage={round.stage}
      drawing={(size) => <DrawingBoardView board={round.replay} {...size} />}
      owned={owned}
      onTapPoolTile={(index) => round.add({ type: 'GuessPlaceLetterEvent', index })}
      onTapSlot={(slot) => round.add({ type: 'GuessRecallLetterEvent', slot })}
      onDropTile={(from, to) => round.add({ type: 'GuessSwapTilesEvent', from, to })}
      onShuffle={() => round.add({ type: 'GuessShuffleEvent' })}
      onRecall={() => round.add({ type: 'GuessRecallAllEvent' })}
      onBoost={(boost) => round.add({ type: 'GuessBoostEvent', boost })}
      onChooseSlot={isChoosing ? (slot) => round.add({ type: 'GuessBoostSlotEvent', slot }) : undefined}
      {...around}
    />
  );
}
