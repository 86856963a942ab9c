import { isGroupArchivedFor } from '../../records/groups/Group';
import type { GroupTurn } from '../../registry/contracts/GroupTurns';

export interface OwnGroups {
  readonly shown: readonly GroupTurn[];
  readonly archived: readonly GroupTurn[];
}

const idOf = ({ group }: GroupTurn): string => group.id;

/**
 * Separates the archived groups from the others. A group that is archived while the page lists it keeps its place there,
 * so that no other one moves under the player's finger.
 */
export function listOwnGroups(
  before: OwnGroups | undefined,
  groups: readonly GroupTurn[],
  playerId: string,
): OwnGroups {
  const isArchived = ({ group }: GroupTurn) => isGroupArchivedFor(group, playerId);
  const ids = withLeavingItems(
    before?.shown.map(idOf) ?? [],
    groups.filter((own) => !isArchived(own)).map(idOf),
    groups.filter(isArchived).map(idOf),
  );
  return {
    shown: ids.map((id) => groups.find((own) => idOf(own) === id)!),
    archived: groups.filter((own) => !ids.includes(idOf(own))),
  };
}

/** Returns the active items, with those that were just archived at their old positions. */
export function withLeavingItems<Item>(
  before: readonly Item[],
  active: readonly Item[],
  archived: readonly Item[],
): readonly Item[] {
  const shown = [...active];
  for (const [place, item] of before.entries()) if (archived.includes(item)) shown.splice(place, 0, item);
  return shown;
}
