import { useState } from 'react';
import { map, switchMap } from 'rxjs';
import { Timestamp } from '../backend/Timestamp';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { useSpotlight } from '../profile/useSpotlight';
import { EventsService } from '../registry/contracts/EventsService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { HomeTab } from '../services/home/homeNavigation';
import { useStream } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FitText } from '../ui/frame/FitText';
import { picture, type SmallPicture, smallPicture } from '../ui/pictures/picture';
import { enterFeature } from './enterFeature';
import styles from './HomeTabBar.module.css';
import { hasUnstartedRunningEvent } from './hasUnstartedRunningEvent';
import { passSpotlight } from './ownSpotlight';

interface HomeTabBarProps {
  readonly selected: HomeTab;
  readonly onSelect: (tab: HomeTab) => void;
  /** Number of games and groups in which it is the player's turn. */
  readonly waiting: number;
}

/** In the order of the tabs. */
export const tabNames = ['GAMES', 'GROUPS', 'EVENTS', 'SHOP', 'PROFILE'] as const;

const iconTabs: readonly { tab: HomeTab; icon: SmallPicture }[] = [
  { tab: HomeTab.games, icon: 'tab_games_icn' },
  { tab: HomeTab.groups, icon: 'tab_group_icn' },
  { tab: HomeTab.events, icon: 'tab_events_icn' },
  { tab: HomeTab.shop, icon: 'tab_shop_icn' },
];

export function HomeTabBar({ selected, onSelect, waiting }: HomeTabBarProps) {
  return (
    <nav className={styles.bar} data-home-tabs>
      {iconTabs.map(({ tab, icon }) => (
        <SoundButton
          key={tab}
          className={styles.tab}
          pressed={tab === selected}
          onTap={() => onSelect(tab)}
          instant
        >
          <img src={smallPicture(icon)} alt="" />
          {tab === HomeTab.games && tab !== selected && waiting > 0 && <b>{waiting}</b>}
          {tab === HomeTab.events && tab !== selected && <EventsDot />}
          <FitText className={styles.label}>{tabNames[tab]}</FitText>
        </SoundButton>
      ))}
      <SoundButton
        className={styles.tab}
        pressed={selected === HomeTab.profile}
        onTap={() => passSpotlight(() => onSelect(HomeTab.profile))}
        instant
      >
        <ProfileFace />
        <FitText className={styles.label}>{tabNames[HomeTab.profile]}</FitText>
      </SoundButton>
    </nav>
  );
}

/** Emits whether an event is running that the player hasn't started. */
const hasNewEvent = () =>
  enterFeature('events').pipe(
    switchMap(() => service(EventsService).entries),
    map((entries) => {
      const { user } = service(OwnPlayer).currentPlayer;
      return hasUnstartedRunningEvent(user.level ?? 0, entries, Timestamp.now());
    }),
  );

/** Marks the events tab. */
function EventsDot() {
  const [news] = useState(hasNewEvent);
  const isShown = useStream(news, false);
  return isShown && <img className={styles.dot} src={picture('guess_rush/bot_bar_indicator')} alt="New" />;
}

/** The player's avatar. Has a ring while the player has drawings in Spotlight, highlighted if some are unseen. */
function ProfileFace() {
  const { playerId } = service(OwnPlayer);
  const { entries, unseen } = useSpotlight(playerId);
  const ring = entries.length === 0 ? undefined : unseen > 0 ? 'new' : 'seen';
  return (
    <span className={styles.face} data-ring={ring}>
      <PlayerPhoto playerId={playerId} size={ring ? 31 : 34} />
    </span>
  );
}
