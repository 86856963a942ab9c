import { useEffect } from 'react';
import { goHome } from '../services/games/gameNavigation';
import { useBloc } from '../state/useBloc';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import type { PageProps } from '../ui/navigation/Navigator';
import { useHolder } from '../ui/navigation/pageHooks';
import { FtueBloc } from './FtueBloc';
import styles from './FtuePage.module.css';
import { TutorialIntro } from './TutorialIntro';

/** The first game, with Pencilo. */
export default function FtuePage({ args: [skipEnabled] }: PageProps<'/ftue'>) {
  const bloc = useHolder(() => new FtueBloc());
  const state = useBloc(bloc);
  useEffect(() => {
    if (state.type === 'configurationReady') goHome();
  }, [state]);
  if (state.type === 'loadingText') {
    return (
      <ScreenBackground className={styles.loading}>
        <LoadingSpinner caption={state.text} />
      </ScreenBackground>
    );
  }
  return (
    <TutorialIntro
      skipEnabled={skipEnabled}
      onPlay={() => bloc.add({ type: 'FtueStartEvent' })}
      onSkip={() => bloc.add({ type: 'FtueSkipEvent' })}
    />
  );
}
