import { SoundButton } from '../ui/buttons/SoundButton';
import styles from './ArchiveTitle.module.css';
import { archiveIcon, LineIcon } from './LineIcon';

interface ArchiveTitleProps {
  readonly isOpen: boolean;
  /** Archived games in which it is the player's turn. */
  readonly waiting: number;
  readonly onTap: () => void;
}

/** Behind it lie the games that were put aside. */
export function ArchiveTitle({ isOpen, waiting, onTap }: ArchiveTitleProps) {
  return (
    <SoundButton className={styles.title} pressed={isOpen} onTap={onTap}>
      <LineIcon path={archiveIcon} />
      <span>Archived Games {waiting > 0 && <b>({waiting})</b>}</span>
      <LineIcon path="m6 9 6 6 6-6" />
    </SoundButton>
  );
}
