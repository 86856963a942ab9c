import { useEffect, useState } from 'react';
import { type InstalledVersion, installedAppVersion } from '../device/installedAppVersion';
import { PlayerService } from '../registry/contracts/PlayerService';
import { service } from '../registry/services';
import { PopupButton } from '../ui/overlays/PopupButton';
import styles from './VersionInfoDialog.module.css';

/** For players who write to us: which version they have and who they are. */
export function VersionInfoDialog() {
  const { playerId } = service(PlayerService);
  const [installed, setInstalled] = useState<InstalledVersion>();
  useEffect(() => {
    let here = true;
    void installedAppVersion().then((found) => here && setInstalled(found));
    return () => {
      here = false;
    };
  }, []);
  return (
    <div className={styles.page}>
      <div className={styles.card}>
        <h2>Version Info</h2>
        <button type="button" onClick={() => void navigator.clipboard?.writeText(playerId)}>
          Player Id: {playerId}
        </button>
        <p>
          {installed ? `Version - ${installed.version}` : 'Version - Loading ..'}
          <br />
          {installed && `Built on ${installed.buildNumber.slice(0, 16).replace('T', ' ')}`}
        </p>
        <PopupButton label="Okay" color="secondary" width="calc(100 * var(--wu))" closes />
      </div>
    </div>
  );
}
