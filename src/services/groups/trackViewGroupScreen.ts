import type { Group } from '../../records/groups/Group';
import { TrackingEvent, type UiScreen } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';

/**
 * Reports that the player goes from one screen of a group to another. Reports expect the properties in this order.
 */
export function trackViewGroupScreen(group: Group, screen: UiScreen, previous: UiScreen): void {
  service(AppAnalytics).logEvent(TrackingEvent.viewGroupScreen, {
    group_id: group.id,
    // Unknown for a group that is gone.
    ...(group.memberIds.length > 0 && { num_of_players: group.memberIds.length }),
    screen,
    prev_screen: previous,
    action: 'view',
  });
}
