import type { ReactNode } from 'react';
import { ShopScreen } from '../economy/shop/ShopScreen';
import { RoomTab } from './RoomTab';

/** The pages beside the games, in the order of their tabs. */
export const tabPages: readonly ReactNode[] = [
  <RoomTab
    key="groups"
    room="groups"
    load={async () => (await import('../groups/membership/GroupsTab')).GroupsTab}
  />,
  <RoomTab
    key="events"
    room="events"
    load={async () => (await import('../events/EventsTabScreen')).EventsTabScreen}
  />,
  <ShopScreen key="shop" />,
  <RoomTab
    key="profile"
    room="groups"
    load={async () => (await import('./profile/ProfileTab')).ProfileTab}
  />,
];
