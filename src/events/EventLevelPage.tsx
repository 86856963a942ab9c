import { useEffect } from 'react';
import { useOnlyTab } from '../rounds/useOnlyTab';
import { usePreparedEnd } from '../rounds/usePreparedEnd';
import { useBloc, useStream } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { PageLoading } from '../ui/loading/PageLoading';
import type { PageProps } from '../ui/navigation/Navigator';
import { useBackHandler, useHolder, useInSight } from '../ui/navigation/pageHooks';
import { pagesAreCovered } from '../ui/overlays/overlays';
import { EventLevelBloc } from './EventLevelBloc';
import styles from './EventLevelPage.module.css';
import { EventLevelScreen } from './EventLevelScreen';
import { EventTutorialPopup } from './EventTutorialPopup';
import { leaveEvent } from './eventNavigation';

/** One event, played level after level. */
export default function EventLevelPage({ args: [entry] }: PageProps<'/guessRushEvent'>) {
  const bloc = useHolder(() => new EventLevelBloc(entry));
  // In an effect, since React may discard a render: the clock of its level would go on running.
  useEffect(() => bloc.add({ type: 'LoadLevelEvent' }), [bloc]);
  const state = useBloc(bloc);
  const guess = state.type === 'level' ? state.guess : undefined;
  // A level may also open while the player is in another app.
  const isSeen = useInSight();
  useEffect(() => guess?.setCovered('page', !isSeen), [guess, isSeen]);
  const hasPopup = useStream(pagesAreCovered, false);
  useEffect(() => guess?.setCovered('popup', hasPopup), [guess, hasPopup]);
  usePreparedEnd('eventGuess');
  useOnlyTab(guess?.draft, 'guess', () => guess?.round.canGiveUp ?? false);
  useBackHandler(() => {
    leaveEvent();
    return true;
  });
  return (
    <ScreenBackground className={styles.page}>
      <h1 data-only-heard>{entry.event.title}</h1>
      {state.type === 'level' && (
        <EventLevelScreen
          key={state.guess.entry.progress.level}
          guess={state.guess}
          onSkip={() => bloc.add({ type: 'SkipLevelEvent' })}
        />
      )}
      {state.type === 'tutorial' && (
        <EventTutorialPopup event={entry.event} onPlay={() => bloc.add({ type: 'StartLevelEvent' })} />
      )}
      {(state.type === 'loading' || state.type === 'failed') && (
        <PageLoading
          failure={
            state.type === 'failed'
              ? 'The next drawing could not be loaded. Please check your connection.'
              : undefined
          }
          onRetry={() => bloc.add({ type: 'LoadLevelEvent' })}
        >
          <SoundButton onTap={leaveEvent}>Exit Event</SoundButton>
        </PageLoading>
      )}
    </ScreenBackground>
  );
}
