import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { service } from '../registry/services';
import { showPopup } from '../ui/overlays/showPopup';
import { InspirationIntroDialog } from './InspirationIntroDialog';

/** Shows once how tracing works. Returns whether the player wants to see the pictures. */
export async function showInspirationIntro(): Promise<boolean> {
  const log = (step: string) => service(AppAnalytics).logEvent(TrackingEvent.viewInspirationFtue, { step });
  log('show');
  const popup = showPopup<boolean>((dialog) => (
    <InspirationIntroDialog onExplore={() => dialog.close(true)} onDismiss={() => dialog.close(false)} />
  ));
  const wantsMore = (await popup.closed) === true;
  log(wantsMore ? 'click' : 'cancel');
  return wantsMore;
}
