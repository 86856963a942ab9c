import { useEffect } from 'react';
import { GroupActivity } from '../../registry/contracts/GroupActivity';
import { service } from '../../registry/services';

/** While a page plays on a canvas it tells itself how that ends; lost streaks elsewhere come as banners. */
export function usePlayedCanvas({ groupId, slotId }: { groupId: string; slotId: string }): void {
  useEffect(() => service(GroupActivity).playOn(groupId, slotId), [groupId, slotId]);
}
