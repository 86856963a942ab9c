import { type CSSProperties, type ReactNode, useContext, useRef } from 'react';
import type { SoundName } from '../../registry/contracts/AudioService';
import { delayMilliseconds, nextFrame } from '../../state/waits';
import { loadPart } from '../loading/reloadGame';
import { prefersReducedMotion } from '../motion/prefersReducedMotion';
import { PageKey } from '../navigation/pageHooks';
import { CurrentOverlay, isCovered } from '../overlays/overlays';
import { showFailed } from '../overlays/toasts';
import { playSound } from '../playSound';
import { pulseWhile } from './pulseWhile';
import styles from './SoundButton.module.css';

const pressTime = 100;

export interface SoundButtonProps {
  readonly children: ReactNode;
  readonly onTap?: () => unknown;
  /** The accessible name, for content without text. */
  readonly label?: string;
  /** "" for a silent button. */
  readonly sound?: SoundName | '';
  readonly disabled?: boolean;
  readonly className?: string;
  readonly style?: CSSProperties;
  /** The state of toggles and tabs. */
  readonly pressed?: boolean;
  /** Runs `onTap` at once and at every tap, for buttons that are tapped in quick succession. */
  readonly instant?: boolean;
}

/**
 * The base of nearly all buttons: shrinks under the finger, clicks, and then runs `onTap`. If that returns a promise, the
 * button shows that it is still at work, and the player is told if it fails.
 */
export function SoundButton({
  children,
  onTap,
  label,
  sound = 'audio/button_sound.mp3',
  disabled = false,
  className,
  style,
  pressed,
  instant = false,
}: SoundButtonProps) {
  const element = useRef<HTMLButtonElement>(null);
  const busy = useRef(false);
  const page = useContext(PageKey);
  const overlay = useContext(CurrentOverlay);
  const latestOnTap = useRef(onTap);
  latestOnTap.current = onTap;

  const scale = (...frames: Keyframe[]) =>
    prefersReducedMotion()
      ? undefined
      : element.current?.animate(frames, { duration: pressTime, fill: 'forwards' });

  // Not awaited: a long action must not block the button.
  const act = () => {
    // Another tap at nearly the same time may have opened a page or popup, or closed the one of this button.
    if (isCovered(page, overlay)) return;
    const work = latestOnTap.current?.();
    if (!(work instanceof Promise)) return;
    const done = loadPart(() => work);
    if (element.current) void pulseWhile(done, element.current);
    done.catch((error) => {
      reportError(error);
      showFailed();
    });
  };

  const tap = async () => {
    if (disabled || (busy.current && !instant)) return;
    // Keys press the button that has the focus, also below a popup that is only just opening.
    if (isCovered(page, overlay)) return;
    busy.current = true;
    try {
      const shrinking = scale({ scale: 0.9 });
      if (sound) playSound(sound);
      if (instant) {
        await nextFrame();
        act();
      }
      await delayMilliseconds(pressTime);
      const growing = scale({ scale: 0.9 }, { scale: 1 });
      await delayMilliseconds(pressTime);
      shrinking?.cancel();
      growing?.cancel();
      if (instant) return;
      await nextFrame();
      act();
    } catch (error) {
      reportError(error);
    } finally {
      busy.current = false;
    }
  };

  return (
    <button
      ref={element}
      type="button"
      className={className ? `${styles.button} ${className}` : styles.button}
      style={style}
      aria-label={label}
      aria-disabled={disabled || undefined}
      aria-pressed={pressed}
      onClick={(event) => {
        event.stopPropagation();
        void tap();
      }}
    >
      {children}
    </button>
  );
}
