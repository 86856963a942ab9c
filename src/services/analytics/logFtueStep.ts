import { FtueVariant, TrackingEvent, type TrackingFtueStep } from '../../records/tracking';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';

/** Which way of beginning this player has; the one without a choice until it is known. */
export function currentFtueVariant(): FtueVariant {
  return service(RemoteConfigService).cachedFtueSkipEnabled ? FtueVariant.skipFtue : FtueVariant.ftue;
}

/** Reports how far a new player has come. */
export function logFtueStep(step: TrackingFtueStep, word?: Word): void {
  service(AppAnalytics).logEvent(TrackingEvent.ftueStep, {
    step,
    ...(word && { word: word.word }),
    ftueVariant: currentFtueVariant(),
  });
}
