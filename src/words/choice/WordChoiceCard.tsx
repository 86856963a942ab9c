import type { ReactNode } from 'react';
import { type Word, type WordDifficulty, wordDifficulties } from '../../records/Word';
import type { WordChoice } from '../../registry/contracts/WordService';
import { candyStyle } from '../../ui/buttons/candy';
import candy from '../../ui/buttons/candy.module.css';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { usePaidTap } from '../../ui/buttons/usePaidTap';
import { FitText } from '../../ui/frame/FitText';
import { picture } from '../../ui/pictures/picture';
import { AmountLabel } from './AmountLabel';
import { refreshPrice } from './WordSelectionBloc';
import styles from './words.module.css';

const names: Readonly<Record<WordDifficulty, string>> = { easy: 'Easy', medium: 'Medium', hard: 'Hard' };

interface WordChoiceCardProps {
  readonly words: WordChoice['words'];
  /** Renders what the player earns by drawing the word. */
  readonly rewardOf: (word: Word) => ReactNode;
  readonly onPick: (word: Word) => void;
  readonly onRefresh: () => void;
  /** Shown beside Pencilo. */
  readonly companion?: ReactNode;
}

/** Offers one word of each difficulty, and new words for coins. */
export function WordChoiceCard({ words, rewardOf, onPick, onRefresh, companion }: WordChoiceCardProps) {
  const refresh = usePaidTap(onRefresh);
  return (
    <section className={styles.choice}>
      <h1>
        <FitText atStart>
          Choose a Word <br />
          to Draw
        </FitText>
      </h1>
      {companion && <div className={styles.companion}>{companion}</div>}
      <img className={styles.pencilo} src={picture('pencilo')} alt="" />
      <div className={`${styles.card} ${styles.words}`}>
        {wordDifficulties.map((difficulty) => (
          <WordRow
            key={difficulty}
            word={words[difficulty]}
            reward={rewardOf(words[difficulty])}
            onPick={() => onPick(words[difficulty])}
          />
        ))}
        <SoundButton
          className={`${candy.candy} ${styles.refresh}`}
          style={candyStyle('primary')}
          onTap={refresh}
        >
          <img src={picture('word_refresh_icn')} alt="" />
          REFRESH
          <AmountLabel amount={refreshPrice} dark />
        </SoundButton>
      </div>
    </section>
  );
}

interface WordRowProps {
  readonly word: Word;
  readonly reward: ReactNode;
  readonly onPick: () => void;
}

/** A word with its difficulty and reward. A tap picks it. */
export function WordRow({ word, reward, onPick }: WordRowProps) {
  return (
    <SoundButton className={styles.word} onTap={onPick}>
      <span className={styles.difficulty} data-difficulty={word.difficulty}>
        {names[word.difficulty]}
      </span>
      <FitText key={word.word} className={styles.text}>
        {word.word.toUpperCase()}
      </FitText>
      {reward}
    </SoundButton>
  );
}
