import { useEffect } from 'react';
import { useBloc } from '../state/useBloc';
import { delayed } from '../state/waits';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { SlowLoading } from '../ui/loading/SlowLoading';
import { SlideSwap } from '../ui/motion/SlideSwap';
import type { PageProps } from '../ui/navigation/Navigator';
import { useHolder } from '../ui/navigation/pageHooks';
import { loadSmallPictures, preloadInTurn } from '../ui/pictures/picture';
import { turnIcons } from '../ui/pictures/pictureSets';
import { FtueBloc } from './FtueBloc';
import styles from './FtuePage.module.css';
import { lessonPictures } from './lessonPictures';
import { TutorialIntro } from './TutorialIntro';
import { TutorialVersus } from './TutorialVersus';

const introTime = 1000;

/** The practice game with Pencilo. */
export default function FtuePage({ args: [skipEnabled] }: PageProps<'/ftue'>) {
  const bloc = useHolder(() => new FtueBloc());
  const state = useBloc(bloc);
  useEffect(() => void bloc.followOutcome(), [bloc]);
  // Loads the pictures of the next pages after the intro has appeared, so that none is missing on a slow connection.
  useEffect(
    () =>
      delayed(introTime, () => {
        void loadSmallPictures(turnIcons);
        void preloadInTurn(lessonPictures);
      }),
    [],
  );
  return (
    // The first view fades in, and the page below may still be there.
    <ScreenBackground>
      <SlideSwap
        play={state.type === 'configurationReady'}
        incoming={state.type === 'configurationReady' && <TutorialVersus drawings={state.drawings} />}
        outgoing={
          <TutorialIntro
            skipEnabled={skipEnabled}
            onPlay={() => bloc.add({ type: 'FtueStartEvent' })}
            onSkip={() => bloc.add({ type: 'FtueSkipEvent' })}
          />
        }
      />
      {state.type === 'loadingText' && (
        <ScreenBackground className={styles.loading}>
          <LoadingSpinner caption={state.text} />
          <SlowLoading />
        </ScreenBackground>
      )}
    </ScreenBackground>
  );
}
