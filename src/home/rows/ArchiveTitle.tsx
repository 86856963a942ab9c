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
  // Scrolls the opened games into view.
  useOnChange(isOpen, async () => {
    if (!isOpen) return;
    await nextFrame();
    // Home may have turned to another page meanwhile, and would be pulled back.
    if (title.current?.closest('[inert]')) return;
    const first = title.current?.closest('li')?.nextElementSibling;
    first?.scrollIntoView({ block: 'nearest', behavior: smoothScroll() });
  });
  return (
    <SoundButton className={styles.title} pressed={isOpen} onTap={onTap}>
      <LineIcon path={archiveIcon} />
      <span ref={title}>Archived Games {waiting > 0 && <b>({waiting})</b>}</span>
      <LineIcon path="m6 9 6 6 6-6" />
    </SoundButton>
  );
}
