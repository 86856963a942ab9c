import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { service } from '../registry/services';
import { currentFtueVariant } from '../services/analytics/logFtueStep';
import { goHome } from '../services/home/homeNavigation';
import { DepthButton } from '../ui/buttons/DepthButton';
import { GlobeRingBurst } from '../ui/decorations/Pulses';
import { Entrance } from '../ui/motion/Entrance';
import type { Motion } from '../ui/motion/motions';
import { useBackHandler } from '../ui/navigation/pageHooks';
import { useCover } from '../ui/overlays/useCover';
import { picture } from '../ui/pictures/picture';
import { fromBelow, grow, useSounds } from './popups';
import popup from './popups.module.css';
import styles from './TutorialEndPopup.module.css';

const rise: Motion = { ...fromBelow(150), duration: 300 };

/** Ends the practice game and leads home. */
export function TutorialEndPopup() {
  useSounds([[200, 'audio/ftue_end.mp3', 1]]);
  useBackHandler(() => {
    finishTutorial();
    return true;
  });
  return (
    <section ref={useCover()} className={popup.veil} aria-label="Practice complete">
      <div className={popup.popup}>
        <Entrance motion={rise} delay={500}>
          <Entrance motion={grow} delay={0} duration={300} className={styles.title}>
            <img src={picture('bravo')} alt="Bravo!" />
            You are now ready to play and build streak with other players
          </Entrance>
        </Entrance>
        <Entrance motion={grow} delay={800} duration={300} className={styles.globe}>
          <GlobeRingBurst />
          <img src={picture('ftue_globe_graphic')} alt="" />
        </Entrance>
        <Entrance motion={grow} delay={1200} duration={300} className={styles.action}>
          Good luck scrawlixing
          <DepthButton
            label="PLAY NOW"
            onTap={finishTutorial}
            width="calc(262 * var(--wu))"
            height="calc(47 * var(--hu))"
            fontSize={22}
          />
        </Entrance>
      </div>
    </section>
  );
}

function finishTutorial(): void {
  const analytics = service(AppAnalytics);
  analytics.logEvent(TrackingEvent.ftueComplete, { ftueVariant: currentFtueVariant() });
  analytics.logBackendAnalyticsEvent(TrackingEvent.ftueComplete);
  analytics.trackAttributionEvent('tutorialComplete');
  goHome();
}
