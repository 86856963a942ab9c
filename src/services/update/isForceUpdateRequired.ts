import { installedAppVersion } from '../../device/installedAppVersion';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';
import { isVersionBelow } from './version';

/** Whether this version is too old to play. A version that cannot be read never blocks a player. */
export async function isForceUpdateRequired(): Promise<boolean> {
  try {
    const minimum = await service(RemoteConfigService).minAppVersion();
    const { version } = await installedAppVersion();
    return isVersionBelow(version, minimum);
  } catch (error) {
    console.warn('The version check failed', error);
    return false;
  }
}
