import { copyText } from '../device/copyText';
import { installedAppVersion } from '../device/installedAppVersion';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { useLoaded } from '../state/useLoaded';
import { PopupButton } from '../ui/overlays/PopupButton';
import { showFailed } from '../ui/overlays/toasts';
import styles from './VersionInfoDialog.module.css';

/** Shows the game's version and the player's id, for messages to support. */
export function VersionInfoDialog() {
  const { playerId } = service(OwnPlayer);
  const installed = useLoaded(installedAppVersion);
  return (
    <div className={styles.page}>
      <div className={styles.card}>
        <h2>Version Info</h2>
        <button type="button" onClick={() => copyText(playerId).catch(showFailed)}>
          Player Id: {playerId}
        </button>
        <p>
          Version - {installed ? `${installed.version}: ${installed.buildNumber}` : 'Loading ..'}
          <br />
          Built on {new Date(__BUILD_TIME__).toLocaleString()}
        </p>
        <PopupButton label="Okay" color="secondary" width="calc(100 * var(--wu))" closes />
      </div>
    </div>
  );
}
