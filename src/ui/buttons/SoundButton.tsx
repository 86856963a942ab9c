import { type CSSProperties, type ReactNode, useRef } from 'react';
import type { SoundName } from '../../registry/contracts/AudioService';
import { delayMilliseconds, nextFrame } from '../../state/waits';
import { prefersReducedMotion } from '../motion/prefersReducedMotion';
import { playSound } from '../playSound';
import styles from './SoundButton.module.css';

const pressTime = 100;

export interface SoundButtonProps {
  readonly children: ReactNode;
  readonly onTap?: () => unknown;
  /** The accessible name, where the content has no text that says it. */
  readonly label?: string;
  /** "" for a silent button. */
  readonly sound?: SoundName | '';
  readonly disabled?: boolean;
  readonly className?: string;
  readonly style?: CSSProperties;
  /** For toggles and tabs. */
  readonly pressed?: boolean;
  /** Acts with the touch instead of after its movement, where the next touch already relies on it. */
  readonly instant?: boolean;
}

/** Whatever is tapped in the game: it gives way under the finger, clicks, and then acts. */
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
  const latestOnTap = useRef(onTap);
  latestOnTap.current = onTap;

  const scale = (...frames: Keyframe[]) =>
    prefersReducedMotion()
      ? undefined
      : element.current?.animate(frames, { duration: pressTime, fill: 'forwards' });

  // Not awaited: a long action must not hold the button.
  const act = () => {
    Promise.resolve(latestOnTap.current?.()).catch(reportError);
  };

  const tap = async () => {
    if (busy.current || disabled) return;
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
      // Another button, tapped at nearly the same time, may have led to another page.
      if (!element.current?.closest('[data-route][inert]')) act();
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
