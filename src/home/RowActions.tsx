import { type ReactNode, useEffect, useRef, useState } from 'react';
import { listen } from '../state/listen';
import { SoundButton } from '../ui/buttons/SoundButton';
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
    // biome-ignore lint/a11y/noStaticElementInteractions: the actions are buttons that a keyboard reaches, too
    <div
      ref={row}
      className={styles.row}
      onScroll={({ currentTarget }) => setOpen(currentTarget.scrollLeft > 1)}
      onContextMenu={(event) => {
        event.preventDefault();
        slideTo(event.currentTarget.scrollWidth);
      }}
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
