import { useRef } from 'react';
import { canSkipLevel } from '../data/events/eventRules';
import type { Clues } from '../guessing/board/GuessBoardBody';
import { RoundBoard } from '../guessing/RoundBoard';
import { riddleGap } from '../records/events/EventRecord';
import { useBloc, useStream } from '../state/useBloc';
import type { EventGuess } from './EventGuess';
import styles from './EventLevelScreen.module.css';
import { EventPageHeader } from './EventPageHeader';
import { ExtraTimeAddedOverlay } from './ExtraTimeAddedOverlay';
import { leaveEvent } from './eventNavigation';
import { LevelCompleteOverlay } from './LevelCompleteOverlay';
import { LevelIntroPanel } from './LevelIntroPanel';
import { LevelTimerBar } from './LevelTimerBar';
import { TimeUpPanel } from './TimeUpPanel';

interface EventLevelScreenProps {
  readonly guess: EventGuess;
  readonly onSkip: () => void;
}

/** Shows one level: its header, the board, and the panels that cover the board while the time is stopped. */
export function EventLevelScreen({ guess, onSkip }: EventLevelScreenProps) {
  const { entry, level, round } = guess;
  const cover = useStream(guess.cover, guess.cover.value);
  const countdown = useRef<HTMLElement>(null);
  const clues = level.idiom?.split(riddleGap).map((text) => text.trim());
  return (
    <>
      <EventPageHeader guess={guess} countdown={countdown} />
      <div className={styles.board}>
        <RoundBoard
          round={round}
          divider={<LevelTimerBar guess={guess} />}
          clues={clues && ([clues[0] ?? '', clues[1] ?? ''] satisfies Clues)}
        />
      </div>
      <div className={styles.veil} />
      {cover === 'timeUp' && (
        <TimeUpPanel
          entry={entry}
          onExtraTime={() => guess.buyExtraTime()}
          onSkip={canSkipLevel(entry.event, entry.progress) ? onSkip : undefined}
          onLeave={leaveEvent}
        />
      )}
      {cover === 'extraTime' && <ExtraTimeAddedOverlay countdown={countdown} />}
      {cover === 'intro' && <LevelIntroPanel entry={entry} />}
      <LevelEnd guess={guess} />
    </>
  );
}

function LevelEnd({ guess }: { readonly guess: EventGuess }) {
  const state = useBloc(guess.round);
  if (state.type !== 'guessed') return null;
  return (
    <LevelCompleteOverlay
      event={guess.entry.event}
      result={state}
      onContinue={() => guess.round.add({ type: 'ContinueEvent' })}
      onLeave={leaveEvent}
    />
  );
}
