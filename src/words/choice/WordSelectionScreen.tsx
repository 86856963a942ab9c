import type { ComponentType, ReactNode } from 'react';
import type { Word } from '../../records/Word';
import type { WordChoice } from '../../registry/contracts/WordService';
import { useBloc } from '../../state/useBloc';
import { HeaderCoinBalance } from '../../ui/coins/HeaderCoinBalance';
import { PageHeader } from '../../ui/frame/PageHeader';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { useBackHandler } from '../../ui/navigation/pageHooks';
import { SpecialWordsSection } from './SpecialWordsSection';
import { WordChoiceCard } from './WordChoiceCard';
import type { WordSelectionBloc } from './WordSelectionBloc';
import styles from './words.module.css';

interface WordSelectionScreenProps {
  readonly bloc: WordSelectionBloc;
  /** Renders what the player earns by drawing a word. */
  readonly rewardOf: (word: Word) => ReactNode;
  readonly onLeave: () => void;
  readonly companion?: ReactNode;
  readonly ground?: ComponentType<{ className?: string; children?: ReactNode }>;
  /** Shown over the rest of the screen. */
  readonly children?: ReactNode;
}

/** Lets the player pick a word before drawing it. */
export function WordSelectionScreen({
  bloc,
  onLeave,
  ground: Ground = ScreenBackground,
  children,
  ...words
}: WordSelectionScreenProps) {
  const { choice, failed } = useBloc(bloc);
  useBackHandler(() => {
    onLeave();
    return true;
  });
  return (
    <Ground className={styles.page}>
      <PageHeader title="Select a Word" onBack={onLeave}>
        <HeaderCoinBalance />
      </PageHeader>
      <div className={styles.scroller}>
        {choice ? (
          <Words choice={choice} bloc={bloc} {...words} />
        ) : (
          <div className={styles.waiting}>
            <LoadingSpinner caption={failed ? 'The words could not be loaded. Trying again...' : undefined} />
          </div>
        )}
      </div>
      {children}
    </Ground>
  );
}

interface WordsProps extends Pick<WordSelectionScreenProps, 'bloc' | 'rewardOf' | 'companion'> {
  readonly choice: WordChoice;
}

function Words({ choice, bloc, rewardOf, companion }: WordsProps) {
  const { words, specialWords, dailySpecialWord } = choice;
  const pick = (word: Word) => bloc.add({ type: 'WordChosenEvent', word });
  return (
    <>
      <WordChoiceCard
        words={words}
        rewardOf={rewardOf}
        onPick={pick}
        onRefresh={() => bloc.add({ type: 'WordRefreshEvent' })}
        companion={companion}
      />
      <SpecialWordsSection
        words={dailySpecialWord ? [dailySpecialWord, ...specialWords] : specialWords}
        rewardOf={rewardOf}
        onPick={pick}
      />
    </>
  );
}
