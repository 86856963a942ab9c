import { useRef } from 'react';
import { openPlayerSearchSheet } from '../games/openPlayerSearchSheet';
import { SoundButton } from '../ui/buttons/SoundButton';
import { CoachBubble } from '../ui/coach/CoachBubble';
import { elementRef } from '../ui/coach/elementRef';
import { useFollowedBox } from '../ui/coach/useFollowedBox';
import { SquarePulseEmitter } from '../ui/decorations/Pulses';
import { openOverlay } from '../ui/overlays/overlays';
import { useCloseAnd } from '../ui/overlays/useClose';
import { picture } from '../ui/pictures/picture';
import styles from './TutorialHomeHint.module.css';

/** Points a new player at home's button for new games. A tap anywhere else closes the hint. */
export function showTutorialHomeHint(): void {
  openOverlay(<TutorialHomeHint />, { barrier: 'rgb(0 0 0 / 0.9)', dismissible: true });
}

export const newGameButton = elementRef('[aria-label="New game"]');

function TutorialHomeHint() {
  const closeAnd = useCloseAnd();
  const layer = useRef<HTMLElement>(null);
  const place = useFollowedBox(layer, newGameButton);
  return (
    <section ref={layer} className={styles.layer} aria-label="Start a new game from here">
      {place && (
        <div className={styles.place} style={{ left: place.x, top: place.y }}>
          <SquarePulseEmitter cornered />
          <SoundButton
            label="Start a new game"
            className={styles.button}
            onTap={closeAnd(openPlayerSearchSheet)}
          >
            <img src={picture('home_hud_but')} alt="" />
          </SoundButton>
          <CoachBubble width={249} tip={{ side: 'down', at: 0.88 }} delay={1000} className={styles.bubble}>
            Start a new game
            <br />
            from here
          </CoachBubble>
        </div>
      )}
    </section>
  );
}
