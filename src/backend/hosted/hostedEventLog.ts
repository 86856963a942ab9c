import { type Analytics, logEvent } from 'firebase/analytics';
import type { EventLog } from '../Backend';

/** The project's analytics cuts off longer names. */
const maxNameLength = 40;
/** The project's log refuses longer reports. */
const maxReportLength = 10_000;

/** Only some browsers start the stack with the message. */
function crashText({ message, stack }: Readonly<Record<string, unknown>>): string {
  const [said, place] = [String(message), String(stack ?? '')];
  return (place.includes(said) ? place : `${said}\n${place}`).slice(0, maxReportLength);
}

/**
 * Sends events to the project's analytics. Names get their destination as a prefix, except for the backend's own
 * events. Crashes go to the project's log.
 */
export function hostedEventLog(
  analytics: Promise<Analytics | undefined>,
  report: (text: string) => Promise<unknown>,
): EventLog {
  const send = async (name: string, properties: Readonly<Record<string, unknown>>) => {
    const log = await analytics;
    if (log) logEvent(log, name.slice(0, maxNameLength), properties);
  };
  return {
    write: (destination, name, properties = {}) => {
      const sent =
        destination === 'crash'
          ? report(crashText(properties))
          : send(destination === 'backend' ? name : `${destination}_${name}`, properties);
      sent.catch((error) => console.warn(`The event ${name} cannot be sent`, error));
    },
  };
}
