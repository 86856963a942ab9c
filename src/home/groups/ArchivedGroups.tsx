import { useState } from 'react';
import type { GroupTurn } from '../../registry/contracts/GroupTurns';
import { ArchiveTitle } from '../rows/ArchiveTitle';
import { GroupListRow } from '../rows/GroupListRow';
import { showArchivedGroupSheet } from '../rows/showArchivedGroupSheet';
import styles from './ArchivedGroups.module.css';

const noGames = [] as const;

/** The archived groups, behind the same title as in home's list of games. */
export function ArchivedGroups({ groups }: { readonly groups: readonly GroupTurn[] }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <ul className={styles.list}>
      <li className={styles.title}>
        <ArchiveTitle isOpen={isOpen} games={noGames} onTap={() => setOpen(!isOpen)} />
      </li>
      {isOpen &&
        groups.map((own) => (
          <li key={own.group.id}>
            <GroupListRow {...own} onOpen={showArchivedGroupSheet} />
          </li>
        ))}
    </ul>
  );
}
