import { useEffect } from 'react';
import { AudioService } from '../registry/contracts/AudioService';
import { service } from '../registry/services';
import { DepthButton } from '../ui/buttons/DepthButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LongText } from '../ui/frame/LongText';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { Entrance } from '../ui/motion/Entrance';
import { picture } from '../ui/pictures/picture';
import { grow } from './popups';
import styles from './TutorialIntro.module.css';

interface TutorialIntroProps {
  readonly skipEnabled: boolean;
  readonly onPlay: () => void;
  readonly onSkip: () => void;
}

/** First page for new players: what the game is about, and the PLAY button. */
export function TutorialIntro({ skipEnabled, onPlay, onSkip }: TutorialIntroProps) {
  useEffect(() => service(AudioService).playSoundAfter(100, 'audio/welcome.mp3'), []);
  return (
    <ScreenBackground className={styles.intro}>
      <Entrance motion={grow} delay={0} duration={200}>
        <h1>
          <img className={styles.title} src={picture('ftue_title')} alt="Welcome to Scrawlix Me" />
        </h1>
      </Entrance>
      {skipEnabled ? (
        <>
          <Entrance motion={grow} delay={200} className={styles.invitation}>
            <img src={picture('ftue_skip_graphic')} alt="" />
            <div>
              <p>
                <LongText>
                  Play a practice game with
                  <br />
                  Pencilo!
                </LongText>
              </p>
              <DepthButton
                label="PLAY"
                onTap={onPlay}
                width={270}
                height="calc(46 * var(--hu))"
                fontSize={24}
              />
            </div>
          </Entrance>
          <Entrance motion={grow} delay={800} duration={100}>
            <SoundButton className={styles.skip} onTap={onSkip}>
              Skip Practice
            </SoundButton>
          </Entrance>
        </>
      ) : (
        <>
          <Entrance motion={grow} delay={200} className={styles.lesson}>
            <img src={picture('ftue_graphic')} alt="" />
            <p>
              <LongText>
                Draw & Guess with friends
                <br />
                from all over the world.
              </LongText>
            </p>
          </Entrance>
          <Entrance motion={grow} delay={400} duration={600} className={styles.go}>
            <p>Let’s start your first game!</p>
            <DepthButton
              label="PLAY"
              onTap={onPlay}
              width={307}
              height="calc(47 * var(--hu))"
              fontSize={20}
            />
          </Entrance>
        </>
      )}
    </ScreenBackground>
  );
}
