import { nowMillis } from '../../../backend/clock';
import { PlayerPhoto } from '../../../profile/PlayerPhoto';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { delayed } from '../../../state/waits';
import { AppPopup } from '../../../ui/overlays/AppPopup';
import { type Overlay, openOverlay } from '../../../ui/overlays/overlays';
import { showPopup } from '../../../ui/overlays/showPopup';
import { picture } from '../../../ui/pictures/picture';
import { isTabletLayout } from '../../../ui/units';
import { useCountdown, wholeSeconds } from '../../../ui/useCountdown';
import { graceTime } from './idleRules';
import styles from './idleWarning.module.css';

interface IdleWarning {
  readonly onDraw: () => void;
  readonly onGiveUp: () => void;
}

const toastAfter = 500;
const toastTime = 3000;

/** Shown above all pages, since the player may be anywhere in the game. */
export function showIdleWarning({ onDraw, onGiveUp }: IdleWarning): Overlay {
  const end = nowMillis() + graceTime * 1000;
  return showPopup(
    <AppPopup
      topView={<PulsingPlayerAvatar end={end} />}
      title="Make a Move!"
      message={
        <>
          Your friends are waiting.
          <br />
          Start drawing now
        </>
      }
      height={230}
      buttonLabel="DRAW"
      onButton={onDraw}
      secondaryLabel="GIVE UP"
      onSecondary={() => {
        onGiveUp();
        delayed(toastAfter, showTurnSkipped);
      }}
    />,
    { over: 'app', back: 'stay' },
  );
}

/** The player's picture with the remaining seconds. */
function PulsingPlayerAvatar({ end }: { readonly end: number }) {
  const seconds = useCountdown(end, wholeSeconds);
  return (
    <div className={styles.player}>
      <PlayerPhoto playerId={service(OwnPlayer).playerId} size={isTabletLayout() ? 98 : 100} />
      {seconds > 0 && <b role="timer">{seconds}</b>}
    </div>
  );
}

function showTurnSkipped(): void {
  const toast = openOverlay(<TurnSkippedToast />, { over: 'app', back: 'pass' });
  delayed(toastTime, () => toast.close());
}

const TurnSkippedToast = () => (
  <div className={styles.skipped} role="status">
    <img src={picture('popup_sad')} alt="" />
    <div>
      <b>Turn Skipped</b>
      You missed your turn to draw
    </div>
  </div>
);
