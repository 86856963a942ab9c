import type { ReactNode } from 'react';
import { ShopScreen } from '../economy/shop/ShopScreen';
import { ComingPage } from './ComingPage';
import { ProfileTab } from './ProfileTab';
import { RoomTab } from './RoomTab';

/** The pages beside the games, in the order of their tabs. */
export const tabPages: readonly ReactNode[] = [
  <ComingPage
    key="groups"
    title="GROUPS"
    picture="groups/create_group_icn"
    text="Draw and guess together with all your friends at once."
  />,
  <RoomTab
    key="events"
    room="events"
    load={async () => (await import('../events/EventsTabScreen')).EventsTabScreen}
  />,
  <ShopScreen key="shop" />,
  <ProfileTab key="profile" />,
];
