import { FtueVariant, TrackingEvent, type TrackingFtueStep } from '../../records/tracking';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';

/** Returns whether this player can skip the tutorial. Assumes that they can't until the configuration is loaded. */
export function currentFtueVariant(): FtueVariant {
  return service(RemoteConfigService).cachedFtueSkipEnabled ? FtueVariant.skipFtue : FtueVariant.ftue;
}

/** Reports a new player's step in the tutorial. */
export function logFtueStep(step: TrackingFtueStep, word?: Word): void {
  service(AppAnalytics).logEvent(TrackingEvent.ftueStep, {
    step,
    ...(word && { word: word.word }),
    ftueVariant: currentFtueVariant(),
  });
}
