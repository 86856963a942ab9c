import type { W2EAdPlacement } from '../../records/tracking';
import { AdService } from '../../registry/contracts/AdService';
import { AppEventBus } from '../../registry/contracts/AppEventBus';
import { service } from '../../registry/services';

/** Shows a video for a reward, and returns whether it was earned. The player doesn't count as idle meanwhile. */
export async function watchRewardedAd(placement: W2EAdPlacement): Promise<boolean> {
  const events = service(AppEventBus);
  events.next({ type: 'RewardedAdShownEvent', shown: true });
  try {
    return await service(AdService).showRewardedAd(placement);
  } finally {
    events.next({ type: 'RewardedAdShownEvent', shown: false });
  }
}
