import { BoostButton } from '../guessing/board/BoostButton';
import type { GameDrawing } from '../records/DrawingData';
import { useBloc } from '../state/useBloc';
import { CoachBubble } from '../ui/coach/CoachBubble';
import { GuessingHeader } from '../ui/frame/HeaderPill';
import { useHolder } from '../ui/navigation/pageHooks';
import { MistakeHint } from './MistakeHint';
import { PracticeBoard } from './PracticeBoard';
import { PracticeGuessBloc } from './PracticeGuessBloc';
import styles from './PracticeGuessPage.module.css';
import { PracticePage } from './PracticePage';
import { TutorialEndPopup } from './TutorialEndPopup';

/** The player guesses Pencilo's drawing. */
export function PracticeGuessPage({ drawing }: { readonly drawing: GameDrawing }) {
  const bloc = useHolder(() => new PracticeGuessBloc(drawing));
  const step = useBloc(bloc);
  const isWon = useBloc(bloc.round, ({ type }) => type === 'win');
  return (
    <PracticePage>
      <PracticeBoard
        title={<GuessingHeader before="You are guessing" name="Pencilo's" after="drawing" />}
        replay={bloc.round.replay}
        stage={bloc.round.stage}
        onTapPoolTile={(index) => bloc.add({ type: 'GuessPlaceLetterEvent', index })}
        onTapSlot={(slot) => bloc.add({ type: 'GuessRecallLetterEvent', slot })}
        onDropTile={(from, to) => bloc.add({ type: 'GuessSwapTilesEvent', from, to })}
        onPaper={
          step === 'tapLetter' && (
            <CoachBubble
              width={279}
              tip={{ side: 'down', at: 0.5 }}
              delay={1000}
              origin="bottom"
              className={styles.letters}
            >
              Tap letters into the boxes to guess the drawing
            </CoachBubble>
          )
        }
      >
        <div className={styles.hint}>
          {step === 'useHint' && (
            <CoachBubble
              width={279}
              tip={{ side: 'down', at: 0.5 }}
              delay={1000}
              origin="bottom"
              className={styles.aboutHint}
            >
              Use hint if you want
              <br />
              to reveal a letter
            </CoachBubble>
          )}
          <BoostButton
            kind="hint"
            count={0}
            free
            sound="audio/boost_hint.mp3"
            onTap={() => bloc.add({ type: 'GuessBoostEvent', boost: 'hint' })}
          />
        </div>
      </PracticeBoard>
      {step === 'mistake' && <MistakeHint stage={bloc.round.stage} />}
      {isWon && <TutorialEndPopup />}
    </PracticePage>
  );
}
