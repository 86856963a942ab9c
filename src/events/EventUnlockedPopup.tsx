import { useEffect } from 'react';
import { type EventEntry, isRiddle } from '../records/events/EventRecord';
import { AudioService } from '../registry/contracts/AudioService';
import { service } from '../registry/services';
import { DepthButton } from '../ui/buttons/DepthButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FadeInOnShow } from '../ui/motion/FadeInOnShow';
import { picture } from '../ui/pictures/picture';
import { EventImage, EventTitle } from './EventImage';
import styles from './EventUnlockedPopup.module.css';

interface EventUnlockedPopupProps {
  readonly entry: EventEntry;
  /** Last part of the name of the event's picture. */
  readonly variant: string;
  readonly onPlay: () => void;
  readonly onSkip: () => void;
}

/** Invites a player to their first event. */
export function EventUnlockedPopup({ entry: { event }, variant, onPlay, onSkip }: EventUnlockedPopupProps) {
  useEffect(() => service(AudioService).playSoundAfter(1000, 'audio/welcome.mp3'), []);
  const [ground, art] = isRiddle(event)
    ? (['guess_rush/popup_rise_blue_bg', 'guess_rush/riddleme_'] as const)
    : (['guess_rush/popup_rise_green_bg', 'guess_rush/guessrush_'] as const);
  return (
    <FadeInOnShow className={styles.page} duration={250} delay={0}>
      <section className={styles.card}>
        <div className={styles.scene} style={{ backgroundImage: `url("${picture(ground)}")` }}>
          <img src={picture('guess_rush/event_unlocked_title')} alt="Event unlocked!" />
          <EventImage name={art + variant} fallback={art} />
        </div>
        <h2>
          <EventTitle name={event.assets.titleImg} alt={event.title} className={styles.title} />
        </h2>
        <p>Guess handcrafted drawings & riddles for endless fun & big rewards!</p>
        <DepthButton label="PLAY EVENT" width={250} height={48} fontSize={22} onTap={onPlay} />
        <SoundButton className={styles.skip} onTap={onSkip}>
          SKIP
        </SoundButton>
      </section>
    </FadeInOnShow>
  );
}
