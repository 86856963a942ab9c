import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { EventsTabScreen } from './EventsTabScreen';

/** Shows the events as a page of their own, outside of home's tabs. */
export default function EventsPage() {
  return (
    <ScreenBackground>
      <EventsTabScreen hasBack />
    </ScreenBackground>
  );
}
