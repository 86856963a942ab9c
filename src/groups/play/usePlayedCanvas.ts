import { useEffect } from 'react';
import { GroupActivity } from '../../registry/contracts/GroupActivity';
import { service } from '../../registry/services';

/**
 * Suppresses notification banners about this canvas while a page plays on it, since that page shows the result
 * itself.
 */
export function usePlayedCanvas({ groupId, slotId }: { groupId: string; slotId: string }): void {
  useEffect(() => service(GroupActivity).playOn(groupId, slotId), [groupId, slotId]);
}
