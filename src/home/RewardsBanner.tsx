import { useRef, useState } from 'react';
import { catchError, distinctUntilChanged, EMPTY, map, switchMap, tap, timer } from 'rxjs';
import { nowMillis } from '../backend/clock';
import { TrackingEvent, UiScreen } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { GroupGoals } from '../registry/contracts/GroupGoals';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';
import { minute } from '../state/durations';
import { useStream } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FitText } from '../ui/frame/FitText';
import { appNavigator } from '../ui/navigation/Navigator';
import { smallPicture } from '../ui/pictures/picture';
import { enterFeature } from './enterFeature';
import styles from './RewardsBanner.module.css';

const countKey = () => `${service(OwnPlayer).playerId}:home:rewards`;

/**
 * Emits how many rewards of quests and races the player can claim. The phone keeps the number, since the groups are
 * loaded after the games.
 */
const claimableRewardCount = () =>
  enterFeature('groups').pipe(
    switchMap(() => service(GroupGoals).claimableRewards),
    // Rewards expire while home stays open.
    switchMap((rewards) => timer(0, minute).pipe(map(() => rewards))),
    map((rewards) => rewards.filter(({ message }) => message.expiryTime.toMillis() > nowMillis()).length),
    distinctUntilChanged(),
    tap((count) => void service(PreferenceStore).prefSetInt(countKey(), count)),
    catchError((error: unknown) => {
      console.error('The rewards cannot be followed', error);
      return EMPTY;
    }),
  );

function openRewards(): void {
  void appNavigator.push('/rewards', []);
  service(AppAnalytics).logEvent(TrackingEvent.viewRewardCenterScreen, {
    screen: UiScreen.rewardCenter,
    prev_screen: UiScreen.home,
    action: 'view',
  });
}

/** Leads to the rewards that can be claimed. Hidden if there are none. */
export function RewardsBanner() {
  const [counts] = useState(claimableRewardCount);
  const [before] = useState(() => service(PreferenceStore).prefGetInt(countKey()) ?? 0);
  const count = useStream(counts, before);
  /** A banner that is there when home opens doesn't grow. */
  const isNews = useRef(false);
  if (count === 0) {
    isNews.current = true;
    return null;
  }
  return (
    <SoundButton className={styles.banner} data-news={isNews.current || undefined} onTap={openRewards}>
      <img src={smallPicture('giftColor1_close')} alt="" />
      <FitText className={styles.text}>
        {count === 1 ? 'You have a reward to claim' : `You have ${count} rewards to claim`}
      </FitText>
      <b>
        <FitText>CLAIM</FitText>
      </b>
    </SoundButton>
  );
}
