import type { Group } from '../../records/groups/Group';
import { ellipsize } from '../../ui/text';

/** Who plays together, in a sentence. `creatorName` is the creator's, or the first owner's. */
export function groupSummary({ creator, memberIds }: Group, playerId: string, creatorName: string): string {
  const others = memberIds.length - 1;
  if (creator === playerId) {
    const friends = others === 1 ? '1 other friend' : `${others} other friends`;
    return others > 0 ? `You created this\ngroup with ${friends}!` : 'You created this group';
  }
  const isShared = others > 0 || memberIds.includes(playerId);
  return isShared
    ? `${ellipsize(creatorName, 15)} & ${others}\nare playing`
    : `${ellipsize(creatorName, 20)} is playing`;
}
