import { type ReactNode, useEffect, useState } from 'react';
import { PenciloAvatar } from '../profile/SpecialAvatars';
import type { GameDrawing } from '../records/DrawingData';
import { delayed } from '../state/waits';
import { DepthButton } from '../ui/buttons/DepthButton';
import { CoachBubble } from '../ui/coach/CoachBubble';
import { LetterTileBurst, RewardStarBurst } from '../ui/decorations/ParticleBurst';
import { RingPulseEmitter } from '../ui/decorations/Pulses';
import { SpinningLight } from '../ui/decorations/SpinningLight';
import { DelayedRender } from '../ui/motion/DelayedRender';
import { Entrance } from '../ui/motion/Entrance';
import { motions } from '../ui/motion/motions';
import { SlideSwap } from '../ui/motion/SlideSwap';
import { appNavigator } from '../ui/navigation/Navigator';
import { useCover } from '../ui/overlays/useCover';
import { picture } from '../ui/pictures/picture';
import { stopSound } from '../ui/playSound';
import styles from './PracticeSentLayer.module.css';
import { PracticeWatchPage } from './PracticeWatchPage';
import { fromBelow, grow, useSounds } from './popups';
import popup from './popups.module.css';

const musicChannel = 1;

/** Shown after the practice drawing was sent: a badge, and then Pencilo starts to guess. */
export function PracticeSentLayer({ drawing }: { readonly drawing: GameDrawing }) {
  const [isBadgeSeen, setIsBadgeSeen] = useState(false);
  return (
    <section ref={useCover()} className={popup.veil} aria-label="Drawing sent">
      <SlideSwap
        play={isBadgeSeen}
        outgoing={<FirstDrawingBadgePopup onOkay={() => setIsBadgeSeen(true)} />}
        incoming={isBadgeSeen && <DrawingSentPopup drawing={drawing} />}
      />
    </section>
  );
}

function FirstDrawingBadgePopup({ onOkay }: { readonly onOkay: () => void }) {
  useSounds([
    [400, 'audio/ftue_born_artist.mp3', musicChannel],
    [1800, 'audio/ftue_bubble_pops.mp3', 0],
  ]);
  return (
    <div className={popup.popup}>
      <Entrance motion={fromBelow(200)} delay={800} className={styles.title}>
        <Entrance motion={grow} delay={0}>
          <img className={styles.congratulations} src={picture('congratulations')} alt="Congratulations!" />
        </Entrance>
        <Entrance motion={grow} delay={200}>
          You made your first drawing
        </Entrance>
      </Entrance>
      <Entrance motion={grow} delay={1200} className={styles.badge}>
        <DelayedRender by={500}>
          <SpinningLight />
        </DelayedRender>
        <DelayedRender by={800}>
          <RewardStarBurst />
        </DelayedRender>
        <img src={picture('ftue_badge')} alt="" />
      </Entrance>
      <Entrance motion={grow} delay={1400}>
        Great start to your artistry!
      </Entrance>
      <Entrance motion={grow} delay={1800} className={styles.action}>
        <MainButton label="OKAY" onTap={onOkay} />
      </Entrance>
    </div>
  );
}

/** Milliseconds until the popup has appeared. Later times count from there. */
const slideTime = 800;

function DrawingSentPopup({ drawing }: { readonly drawing: GameDrawing }) {
  useSounds([[1700, 'audio/ftue_guess.mp3', musicChannel]]);
  useEffect(() => {
    const stop = () => stopSound(musicChannel);
    const cancel = delayed(5100, stop);
    return () => {
      cancel();
      stop();
    };
  }, []);
  const at = (time: number) => slideTime + time;
  const watch = () => void appNavigator.pushPage(() => <PracticeWatchPage drawing={drawing} />);
  return (
    <div className={popup.popup}>
      <Entrance motion={fromBelow(170)} delay={at(1500)} duration={500}>
        <Entrance motion={grow} delay={at(0)} duration={500} className={styles.sent}>
          <img src={picture('game_over_tick')} alt="" />
          You Sent a Drawing!
        </Entrance>
      </Entrance>
      <Entrance motion={grow} delay={at(1500)} duration={500} className={styles.artist}>
        <Entrance motion={motions.fadeOut} delay={at(5000)} duration={500} className={styles.thoughts}>
          <DelayedRender by={at(500)}>
            <RingPulseEmitter />
            <LetterTileBurst />
          </DelayedRender>
        </Entrance>
        <PenciloAvatar size={72} />
        <CoachBubble
          width={189}
          tip={{ side: 'down', at: 0.16 }}
          delay={at(5500)}
          origin="bottom left"
          className={styles.woohoo}
        >
          <b>WOOHOO!</b>I guessed your drawing
        </CoachBubble>
      </Entrance>
      <div className={styles.news}>
        <Entrance motion={motions.fadeOut} delay={at(5000)} duration={500} className={styles.wait}>
          <Entrance motion={grow} delay={at(2200)} duration={500}>
            Hold on while Pencilo attempts to guess your drawing
          </Entrance>
        </Entrance>
        <Entrance motion={grow} delay={at(6000)} duration={500}>
          Tap to watch Pencilo guess your drawing
        </Entrance>
        <Entrance motion={grow} delay={at(6200)} duration={500}>
          <MainButton label="WATCH" onTap={watch} />
        </Entrance>
      </div>
    </div>
  );
}

const MainButton = ({ label, onTap }: { readonly label: string; readonly onTap: () => void }): ReactNode => (
  <DepthButton label={label} onTap={onTap} width={262} height={47} fontSize={22} />
);
