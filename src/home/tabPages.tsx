import type { ReactNode } from 'react';
import { ShopScreen } from '../economy/shop/ShopScreen';
import { ComingPage } from './ComingPage';

/** The pages beside the games, in the order of their tabs. */
export const tabPages: readonly ReactNode[] = [
  <ComingPage
    key="groups"
    title="GROUPS"
    picture="groups/create_group_icn"
    text="Draw and guess together with your friends. Groups open soon!"
  />,
  <ComingPage
    key="events"
    title="EVENTS"
    picture="events_coming_soon"
    text="New challenges every week. The first one opens soon!"
  />,
  <ShopScreen key="shop" />,
  <ComingPage
    key="profile"
    title="PROFILE"
    picture="ftue_pencilo_avatar"
    text="Your drawings and your titles."
  />,
];
