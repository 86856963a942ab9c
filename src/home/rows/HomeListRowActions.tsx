import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { listen } from '../../state/listen';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { followLongPresses } from '../../ui/followLongPresses';
import { smoothScroll } from '../../ui/motion/prefersReducedMotion';
import styles from './HomeListRowActions.module.css';
import { archiveIcon, LineIcon, settingsIcon } from './LineIcon';

interface HomeListRowActionsProps {
  readonly onSettings: () => unknown;
  readonly onArchive: () => unknown;
  readonly children: ReactNode;
}

/** A row that can be moved aside by a swipe or a long press, to show the actions behind it. */
export function HomeListRowActions({ onSettings, onArchive, children }: HomeListRowActionsProps) {
  const row = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const slideTo = (left: number) => row.current?.scrollTo({ left, behavior: smoothScroll() });

  const open = useEffectEvent(() => slideTo(row.current!.scrollWidth));
  // Follows the whole row: once it has moved, the finger that held it lies on an action, which must not be tapped.
  useEffect(() => followLongPresses(row.current!, () => open(), `.${styles.front}`), []);

  // A tap or focus anywhere else closes the actions. Taps on what is left of the row in front count for the row itself.
  const close = useEffectEvent(() => slideTo(0));
  useEffect(() => {
    if (!isOpen) return;
    const leave = ({ target }: Event) => row.current?.contains(target as Node) || close();
    const tap = ({ target }: Event) => target === row.current && close();
    // A touch on the row itself may move the focus to the page around it.
    const focus = (event: Event) => (event.target as Node).contains(row.current) || leave(event);
    return listen(document, { pointerdown: leave, focusin: focus, click: tap });
  }, [isOpen]);

  const closeAnd = (action: () => unknown) => () => {
    slideTo(0);
    return action();
  };
  return (
    <div
      ref={row}
      className={styles.row}
      data-open={isOpen || undefined}
      onScroll={({ currentTarget }) => setOpen(currentTarget.scrollLeft > 1)}
    >
      <div className={styles.front}>{children}</div>
      <div className={styles.actions}>
        <SoundButton onTap={closeAnd(onSettings)}>
          <LineIcon path={settingsIcon} />
          Settings
        </SoundButton>
        <SoundButton onTap={closeAnd(onArchive)}>
          <LineIcon path={archiveIcon} />
          Archive
        </SoundButton>
      </div>
    </div>
  );
}
