import { useState } from 'react';
import { type EventRecord, isRiddle } from '../records/events/EventRecord';
import { DepthButton } from '../ui/buttons/DepthButton';
import { ResultStage, StageRays } from '../ui/celebration/ResultStage';
import { PopIn } from '../ui/motion/PopIn';
import type { PictureName } from '../ui/pictures/picture';
import { EventImage } from './EventImage';
import styles from './EventTutorialPopup.module.css';

interface EventTutorialPopupProps {
  readonly event: EventRecord;
  readonly onPlay: () => void;
}

/** Explains in two pages how an event works, to players who open their first one of its kind. */
export function EventTutorialPopup({ event, onPlay }: EventTutorialPopupProps) {
  const [page, setPage] = useState<1 | 2>(1);
  const { ftueImg1, ftueImg2 } = event.assets;
  const firstText = isRiddle(event)
    ? 'Guess the missing word in the riddle'
    : 'Guess drawings to earn tokens';
  return (
    <ResultStage label="How it works" className={styles.panel}>
      <StageRays />
      {page === 1 ? (
        <EventTutorialPage
          key={1}
          image={ftueImg1}
          fallback="guess_rush/guess_rush_ftue_img1"
          text={firstText}
          delay={400}
        />
      ) : (
        <EventTutorialPage
          key={2}
          image={ftueImg2}
          fallback="guess_rush/guess_rush_ftue_img2"
          text="Quick guesses will earn you more tokens"
          delay={0}
        />
      )}
      <PopIn delay={500}>
        <DepthButton
          label={page === 1 ? 'Next' : 'Play'}
          width={250}
          height={50}
          fontSize={20}
          onTap={page === 1 ? () => setPage(2) : onPlay}
        />
      </PopIn>
    </ResultStage>
  );
}

interface EventTutorialPageProps {
  readonly image: string;
  readonly fallback: PictureName;
  readonly text: string;
  readonly delay: number;
}

const EventTutorialPage = ({ image, fallback, text, delay }: EventTutorialPageProps) => (
  <div className={styles.page}>
    <PopIn delay={delay}>
      <EventImage name={image} fallback={fallback} className={styles.image} />
    </PopIn>
    <PopIn delay={delay + 100} className={styles.text}>
      {text}
    </PopIn>
  </div>
);
