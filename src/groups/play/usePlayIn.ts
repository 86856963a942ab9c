import { useEffect } from 'react';
import { GroupActivity } from '../../registry/contracts/GroupActivity';
import { service } from '../../registry/services';

/**
 * While a page with a turn in this group is open, banners tell news that the group's home would show, except for the
 * result of the guessed canvas, which the page shows itself.
 */
export function usePlayIn(groupId: string, guessedSlotId?: string): void {
  useEffect(() => service(GroupActivity).playIn(groupId, guessedSlotId), [groupId, guessedSlotId]);
}
