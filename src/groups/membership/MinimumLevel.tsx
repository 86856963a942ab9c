import { useEffect, useRef, useState } from 'react';
import { highestMinLevel } from '../../data/groups/groupLimits';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { showToast, violetToast } from '../../ui/overlays/toasts';
import styles from './MinimumLevel.module.css';

interface MinimumLevelProps {
  readonly value: number;
  readonly ownLevel: number;
  readonly onChange: (level: number) => void;
  /** Shows the levels until one is chosen. Otherwise the player opens and closes them. */
  readonly startsOpen?: boolean;
}

const levels = Array.from({ length: highestMinLevel }, (_, index) => index + 1);

/** Chooses the minimum level for joining a public group. It can't exceed the player's own level. */
export function MinimumLevel({ value, ownLevel, onChange, startsOpen = false }: MinimumLevelProps) {
  const [isOpen, setOpen] = useState(startsOpen);
  const strip = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (isOpen)
      strip.current
        ?.querySelector('[aria-pressed=true]')
        ?.scrollIntoView({ inline: 'center', block: 'nearest' });
  }, [isOpen]);
  const choose = (level: number) => {
    if (level > ownLevel) {
      showToast("Minimum Level can't exceed current Level", violetToast);
      return;
    }
    if (level !== value) onChange(level);
    if (startsOpen) setOpen(false);
  };
  return (
    <section className={styles.panel}>
      <SoundButton className={styles.title} pressed={isOpen} onTap={() => setOpen(!isOpen)}>
        Set Minimum Level
        {!isOpen && <small>(Level {value})</small>}
        <svg viewBox="0 0 24 24" aria-hidden data-open={isOpen || undefined}>
          <path d="m5 9 7 7 7-7" />
        </svg>
      </SoundButton>
      {isOpen && (
        <>
          <div ref={strip} className={styles.strip}>
            {levels.map((level) => (
              <SoundButton
                key={level}
                className={styles.cell}
                pressed={level === value}
                style={level > ownLevel ? { opacity: 0.45 } : undefined}
                onTap={() => choose(level)}
              >
                {level}
                <small>Level</small>
              </SoundButton>
            ))}
          </div>
          <p>Players below this level can’t join this group</p>
        </>
      )}
    </section>
  );
}
