import type { GameDrawing } from '../records/DrawingData';
import { useBloc } from '../state/useBloc';
import { GuessingHeader } from '../ui/frame/HeaderPill';
import { useHolder } from '../ui/navigation/pageHooks';
import { PracticeBoard } from './PracticeBoard';
import { PracticePage } from './PracticePage';
import { PracticeResult } from './PracticeResult';
import { PracticeWatchBloc } from './PracticeWatchBloc';

/** Shows how Pencilo guesses the player's drawing. */
export function PracticeWatchPage({ drawing }: { readonly drawing: GameDrawing }) {
  const bloc = useHolder(() => new PracticeWatchBloc(drawing));
  const state = useBloc(bloc);
  return (
    <PracticePage>
      <PracticeBoard
        title={<GuessingHeader before="You are watching" name="Pencilo" after="guess your drawing" />}
        replay={bloc.replay}
        stage={bloc.stage}
      />
      {state.type === 'WatchSolvedState' && <PracticeResult drawing={drawing} coins={state.coins} />}
    </PracticePage>
  );
}
