import { Timestamp } from '../backend/Timestamp';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { useSpotlight } from '../profile/useSpotlight';
import { EventsService } from '../registry/contracts/EventsService';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { HomeTab } from '../services/home/homeNavigation';
import { useLoaded } from '../state/useLoaded';
import { whenStill } from '../state/waits';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FitText } from '../ui/frame/FitText';
import { picture, type SmallPicture, smallPicture } from '../ui/pictures/picture';
import styles from './HomeTabBar.module.css';
import { hasUnstartedRunningEvent } from './hasUnstartedRunningEvent';
import { passSpotlight } from './spotlightMarks';

interface HomeTabBarProps {
  readonly selected: HomeTab;
  readonly onSelect: (tab: HomeTab) => void;
  /** Number of games and groups in which it is the player's turn. */
  readonly waiting: number;
}

const iconTabs: readonly { tab: HomeTab; label: string; icon: SmallPicture }[] = [
  { tab: HomeTab.games, label: 'GAMES', icon: 'tab_games_icn' },
  { tab: HomeTab.groups, label: 'GROUPS', icon: 'tab_group_icn' },
  { tab: HomeTab.events, label: 'EVENTS', icon: 'tab_events_icn' },
  { tab: HomeTab.shop, label: 'SHOP', icon: 'tab_shop_icn' },
];

export function HomeTabBar({ selected, onSelect, waiting }: HomeTabBarProps) {
  return (
    <nav className={styles.bar} data-home-tabs>
      {iconTabs.map(({ tab, label, icon }) => (
        <SoundButton key={tab} className={styles.tab} pressed={tab === selected} onTap={() => onSelect(tab)}>
          <img src={smallPicture(icon)} alt="" />
          {tab === HomeTab.games && tab !== selected && waiting > 0 && <b>{waiting}</b>}
          {tab === HomeTab.events && tab !== selected && <EventsDot />}
          <FitText>{label}</FitText>
        </SoundButton>
      ))}
      <SoundButton
        className={styles.tab}
        pressed={selected === HomeTab.profile}
        onTap={() => passSpotlight(() => onSelect(HomeTab.profile))}
      >
        <ProfileFace />
        <FitText>PROFILE</FitText>
      </SoundButton>
    </nav>
  );
}

/** Marks the events tab while an event is running that the player hasn't started. */
function EventsDot() {
  // While offline there is no mark.
  const isShown = useLoaded(async () => {
    await whenStill();
    await service(FeatureLoader).open('events');
    const events = await service(EventsService).loadedEvents();
    const { user } = service(OwnPlayer).currentPlayer;
    return hasUnstartedRunningEvent(user.level ?? 0, events, Timestamp.now());
  });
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
