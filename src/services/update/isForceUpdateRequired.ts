import { installedAppVersion } from '../../device/installedAppVersion';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';
import { inTime } from '../../state/waits';
import { isVersionBelow } from './version';

/** After this time the player may go on without the configuration. */
const configTimeout = 3000;

/** Returns whether this version is too old to play. Returns false if a version can't be read. */
export async function isForceUpdateRequired(): Promise<boolean> {
  try {
    const minimum = await inTime(configTimeout, service(RemoteConfigService).minAppVersion());
    if (minimum === undefined) throw new Error('The configuration has not been loaded yet');
    const { version } = await installedAppVersion();
    return isVersionBelow(version, minimum);
  } catch (error) {
    console.warn('The version check failed', error);
    return false;
  }
}
