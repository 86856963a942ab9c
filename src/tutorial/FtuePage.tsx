import { useBloc } from '../state/useBloc';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { SlideSwap } from '../ui/motion/SlideSwap';
import type { PageProps } from '../ui/navigation/Navigator';
import { useHolder } from '../ui/navigation/pageHooks';
import { FtueBloc } from './FtueBloc';
import styles from './FtuePage.module.css';
import { TutorialIntro } from './TutorialIntro';
import { TutorialVersus } from './TutorialVersus';

/** The first game, with Pencilo. */
export default function FtuePage({ args: [skipEnabled] }: PageProps<'/ftue'>) {
  const bloc = useHolder(() => new FtueBloc());
  const state = useBloc(bloc);
  return (
    <>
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
        </ScreenBackground>
      )}
    </>
  );
}
