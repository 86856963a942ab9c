import { useEffect, useRef } from 'react';
import type { GameDrawing } from '../records/DrawingData';
import { TrackingFtueStep } from '../records/tracking';
import { openFtue } from '../services/account/accountNavigation';
import { logFtueStep } from '../services/analytics/logFtueStep';
import { CoachBubble } from '../ui/coach/CoachBubble';
import { PageHeader } from '../ui/frame/PageHeader';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { appNavigator } from '../ui/navigation/Navigator';
import { AmountLabel } from '../words/choice/AmountLabel';
import { WordRow } from '../words/choice/WordChoiceCard';
import words from '../words/choice/words.module.css';
import { PracticeDrawingPage } from './PracticeDrawingPage';
import { useRestartOnBack } from './PracticePage';
import styles from './TutorialWordPage.module.css';

const wordCount = 3;

/** Word selection of the practice game. The chosen word's drawing later shows how to draw it. */
export function TutorialWordPage({ drawings }: { readonly drawings: readonly GameDrawing[] }) {
  useRestartOnBack();
  useEffect(() => logFtueStep(TrackingFtueStep.wordSelect), []);
  const isPicked = useRef(false);
  const pick = (sample: GameDrawing) => {
    if (isPicked.current) return;
    isPicked.current = true;
    void appNavigator.pushPage(() => <PracticeDrawingPage sample={sample} />);
  };
  return (
    <ScreenBackground className={words.page}>
      <PageHeader title="Select a Word" onBack={openFtue} />
      <div className={styles.words}>
        <CoachBubble
          width={209}
          tip={{ side: 'down', at: 0.5 }}
          delay={700}
          origin="bottom"
          className={styles.bubble}
        >
          Pick a word to draw
        </CoachBubble>
        <div className={`${words.card} ${words.words}`}>
          {drawings.slice(0, wordCount).map((drawing) => {
            const { word } = drawing.meta;
            return (
              <WordRow
                key={word.word}
                word={word}
                reward={<AmountLabel amount={word.coinReward} />}
                onPick={() => pick(drawing)}
              />
            );
          })}
        </div>
      </div>
    </ScreenBackground>
  );
}
