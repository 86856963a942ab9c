import type { ReactNode } from 'react';
import { ShopScreen } from '../economy/shop/ShopScreen';
import { LazyTab } from './LazyTab';

/** The pages beside the games, in the order of their tabs. */
export const tabPages: readonly ReactNode[] = [
  <LazyTab key="groups" feature="groups" load={async () => (await import('./groups/GroupsTab')).GroupsTab} />,
  <LazyTab
    key="events"
    feature="events"
    load={async () => (await import('../events/EventsTabScreen')).EventsTabScreen}
  />,
  <ShopScreen key="shop" />,
  <LazyTab
    key="profile"
    feature="groups"
    load={async () => (await import('./profile/ProfileTab')).ProfileTab}
  />,
];
