import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { EventsTabScreen } from './EventsTabScreen';

/** The events as a page of their own. */
export default function EventsPage() {
  return (
    <ScreenBackground>
      <EventsTabScreen hasBack />
    </ScreenBackground>
  );
}
