import { type ReactNode, useEffect, useState } from 'react';
import type { Word } from '../../records/Word';
import { AdService } from '../../registry/contracts/AdService';
import { WordService } from '../../registry/contracts/WordService';
import { service } from '../../registry/services';
import { candyStyle } from '../../ui/buttons/candy';
import candy from '../../ui/buttons/candy.module.css';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { FitText } from '../../ui/frame/FitText';
import { picture, smallPicture } from '../../ui/pictures/picture';
import styles from './words.module.css';

interface SpecialWordsSectionProps {
  readonly words: readonly Word[];
  readonly rewardOf: (word: Word) => ReactNode;
  readonly onPick: (word: Word) => void;
}

/** Shows words of special categories in a row, starting with the daily special word. */
export function SpecialWordsSection({ words, rewardOf, onPick }: SpecialWordsSectionProps) {
  if (words.length === 0) return null;
  return (
    <section>
      <h2 className={styles.specialTitle}>Special Words</h2>
      <div className={styles.specialRow}>
        {words.map((word) => {
          const Card = word.wordType === 'dailySpecial' ? DailySpecialWordCard : SpecialWordCard;
          return <Card key={word.word} word={word} reward={rewardOf(word)} onPick={() => onPick(word)} />;
        })}
      </div>
    </section>
  );
}

interface CardProps {
  readonly word: Word;
  readonly reward: ReactNode;
  readonly onPick: () => void;
}

function SpecialWordCard(props: CardProps) {
  return (
    <WordCard {...props} price={service(AdService).offersRewards ? <WatchLabel /> : 'FREE'}>
      <FitText className={styles.category}>{props.word.categoryName}</FitText>
    </WordCard>
  );
}

function WatchLabel() {
  return (
    <>
      <img src={smallPicture('w2e_icn')} alt="" />
      <FitText>Watch</FitText>
    </>
  );
}

function DailySpecialWordCard(props: CardProps) {
  const words = service(WordService);
  const [isNew] = useState(() => words.isDailySpecialWordAvailable());
  useEffect(() => words.markDailySpecialWordShown(), [words]);
  const price = words.dailySpecialWordPrice(props.word.word);
  return (
    <WordCard {...props} price={price === 0 ? 'FREE' : <PriceLabel price={price} />}>
      <span className={styles.category} />
      <span className={styles.ribbon} style={{ backgroundImage: `url("${picture('word_pack_ribbon')}")` }}>
        <FitText>{props.word.categoryName}</FitText>
      </span>
      {isNew && <img className={styles.newLabel} src={picture('word_pack_newlabel')} alt="New" />}
    </WordCard>
  );
}

function PriceLabel({ price }: { price: number }) {
  return (
    <>
      {price}
      <img src={picture('coin_icn')} alt="coins" />
    </>
  );
}

function WordCard({
  word,
  reward,
  onPick,
  price,
  children,
}: CardProps & { price: ReactNode; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button on the card does the same
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div className={`${styles.card} ${styles.special}`} onClick={onPick}>
      {children}
      <FitText className={styles.specialWord}>{word.word.toUpperCase()}</FitText>
      {reward}
      <SoundButton className={`${candy.candy} ${styles.price}`} style={candyStyle('primary')} onTap={onPick}>
        {price}
        <span data-only-heard>Draw {word.word}</span>
      </SoundButton>
    </div>
  );
}
