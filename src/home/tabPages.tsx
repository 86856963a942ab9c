import type { ReactNode } from 'react';
import { ShopScreen } from '../economy/shop/ShopScreen';
import { ComingPage } from './ComingPage';
import { ProfileTab } from './ProfileTab';

/** The pages beside the games, in the order of their tabs. */
export const tabPages: readonly ReactNode[] = [
  <ComingPage
    key="groups"
    title="GROUPS"
    picture="groups/create_group_icn"
    text="Draw and guess together with all your friends at once."
  />,
  <ComingPage
    key="events"
    title="EVENTS"
    picture="events_coming_soon"
    text="New riddles and races against the clock, every week."
  />,
  <ShopScreen key="shop" />,
  <ProfileTab key="profile" />,
];
