import { Timestamp } from '../../backend/Timestamp';
import { firstEventLevel, isLive } from '../../data/events/eventRules';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { EventsService } from '../../registry/contracts/EventsService';
import { FeatureLoader } from '../../registry/contracts/FeatureLoader';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';
import { inTime } from '../../state/waits';
import { showPopup } from '../../ui/overlays/showPopup';
import type { Show } from './HomePopup';

const wasShown = 'event_announcement';
/** Milliseconds. While offline, the other popups must not wait for the events. */
const eventsTimeout = 3000;

/** Invites players to the running event once, when they have reached the level for events. */
export async function unlockedEvent(): Promise<Show | undefined> {
  const preferences = service(PreferenceStore);
  const { user } = service(OwnPlayer).currentPlayer;
  if ((user.level ?? 0) < firstEventLevel || preferences.prefGetBool(wasShown)) return undefined;
  const [{ EventUnlockedPopup }, { openEvent }] = await Promise.all([
    import('../../events/EventUnlockedPopup'),
    import('../../events/eventNavigation'),
    service(FeatureLoader).open('events'),
  ]);
  const events = (await inTime(eventsTimeout, service(EventsService).loadedEvents())) ?? [];
  const now = Timestamp.now();
  const entry = events.find(({ event }) => isLive(event, now));
  if (!entry) return undefined;
  if (events.some(({ isStarted }) => isStarted) || (await service(EventsService).hasPlayed())) {
    // The player has found the events before home could tell, or on another phone.
    void preferences.prefSetBool(wasShown, true);
    return undefined;
  }
  const variant = await service(RemoteConfigService).getRemoteString('event_unlock_popup');
  const log = (step: 'show' | 'click' | 'cancel') =>
    service(AppAnalytics).logEvent(TrackingEvent.eventUnlockPopup, { step, popup_variant: variant });

  return () => {
    void preferences.prefSetBool(wasShown, true);
    log('show');
    const popup = showPopup<'click' | 'cancel'>((popup) => (
      <EventUnlockedPopup
        entry={entry}
        variant={variant}
        onPlay={() => popup.close('click')}
        onSkip={() => popup.close('cancel')}
      />
    ));
    // The phone's Back also skips it.
    void popup.closed.then((step = 'cancel') => {
      log(step);
      const name = step === 'click' ? 'event_unlock_popup_click' : 'event_unlock_popup_skip';
      service(AppAnalytics).logBackendAnalyticsEvent(name);
      if (step === 'click') openEvent(entry);
    });
  };
}
