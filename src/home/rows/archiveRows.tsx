import type { GameModel } from '../../data/games/GameModel';
import { ArchiveTitle } from './ArchiveTitle';
import type { HomeRow } from './HomeRow';

/** Returns the title of the archive and, while that is open, the archived rows. */
export function archiveRows(
  archived: readonly HomeRow[],
  games: readonly GameModel[],
  isOpen: boolean,
  onTap: () => void,
): readonly HomeRow[] {
  if (archived.length === 0) return [];
  const title = <ArchiveTitle isOpen={isOpen} games={games} onTap={onTap} />;
  return [{ key: 'archive', list: 'archived', isTitle: true, view: title }, ...(isOpen ? archived : [])];
}
