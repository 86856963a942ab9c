import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { listen } from '../state/listen';
import { SoundButton } from '../ui/buttons/SoundButton';
import { followLongPresses } from '../ui/followLongPresses';
import { smoothScroll } from '../ui/motion/prefersReducedMotion';
import { LineIcon } from './LineIcon';
import styles from './RowActions.module.css';

export interface RowAction {
  readonly label: string;
  readonly color: string;
  readonly icon: string;
  readonly onTap: () => unknown;
}

interface RowActionsProps {
  readonly actions: readonly RowAction[];
  readonly children: ReactNode;
}

/** A row that can be moved aside by a swipe or a long press, to show the actions behind it. */
export function RowActions({ actions, children }: RowActionsProps) {
  const row = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const slideTo = (left: number) => row.current?.scrollTo({ left, behavior: smoothScroll() });

  const open = useEffectEvent(() => slideTo(row.current!.scrollWidth));
  // Follows the whole row: once it has moved, the finger that held it lies on an action, which must not be tapped.
  useEffect(() => followLongPresses(row.current!, () => open(), `.${styles.front}`), []);

  // A tap or focus anywhere else closes the actions.
  useEffect(() => {
    if (!isOpen) return;
    const close = ({ target }: Event) => {
      if (!row.current?.contains(target as Node))
        row.current?.scrollTo({ left: 0, behavior: smoothScroll() });
    };
    return listen(document, { pointerdown: close, focusin: close });
  }, [isOpen]);

  return (
    <div
      ref={row}
      className={styles.row}
      onScroll={({ currentTarget }) => setOpen(currentTarget.scrollLeft > 1)}
    >
      <div className={styles.front}>{children}</div>
      <div className={styles.actions} style={{ width: `${25 * actions.length}%` }}>
        {actions.map(({ label, color, icon, onTap }) => (
          <SoundButton
            key={label}
            style={{ background: color }}
            onTap={() => {
              slideTo(0);
              return onTap();
            }}
          >
            <LineIcon path={icon} />
            {label}
          </SoundButton>
        ))}
      </div>
    </div>
  );
}
