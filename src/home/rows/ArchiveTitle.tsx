import { useMemo, useRef } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { ChatService } from '../../registry/contracts/ChatService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { nextFrame } from '../../state/waits';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { smoothScroll } from '../../ui/motion/prefersReducedMotion';
import { useOnChange } from '../../ui/motion/useOnChange';
import styles from './ArchiveTitle.module.css';
import { archivedAttentionCount } from './archivedAttentionCount';
import { archiveIcon, LineIcon } from './LineIcon';

interface ArchiveTitleProps {
  readonly isOpen: boolean;
  readonly games: readonly GameModel[];
  readonly onTap: () => void;
}

/** Title that opens and closes the list of archived games. */
export function ArchiveTitle({ isOpen, games, onTap }: ArchiveTitleProps) {
  const waiting = useStream(
    useMemo(
      () => archivedAttentionCount(games, (id) => service(ChatService).chatLogUnreadStream(id)),
      [games],
    ),
    0,
  );
  const title = useRef<HTMLSpanElement>(null);
  // Scrolls the opened games into view. `scrollIntoView` would move home's pages, too, and pull them back if they are just
  // turning to another one.
  useOnChange(isOpen, async () => {
    if (!isOpen) return;
    await nextFrame();
    const first = title.current?.closest('li')?.nextElementSibling;
    const list = first?.closest('[data-home-scroller]');
    if (!first || !list) return;
    const margin = Number.parseFloat(getComputedStyle(first).scrollMarginBottom);
    const hidden = first.getBoundingClientRect().bottom + margin - list.getBoundingClientRect().bottom;
    if (hidden > 0) list.scrollBy({ top: hidden, behavior: smoothScroll() });
  });
  return (
    <SoundButton className={styles.title} pressed={isOpen} onTap={onTap}>
      <LineIcon path={archiveIcon} />
      <span ref={title}>Archived Games {waiting > 0 && <b>({waiting})</b>}</span>
      <LineIcon path="m6 9 6 6 6-6" />
    </SoundButton>
  );
}
