import { type Analytics, logEvent } from 'firebase/analytics';
import type { EventLog } from '../Backend';

/** The project's analytics cuts names at this length. */
const longestName = 40;

/** Milestones keep their names; what has another destination, or crashes, is told apart by its own. */
export function hostedEventLog(analytics: Promise<Analytics | undefined>): EventLog {
  const send = async (name: string, properties: Readonly<Record<string, unknown>>) => {
    const log = await analytics;
    if (log) logEvent(log, name.slice(0, longestName), properties);
  };
  return {
    write: (destination, name, properties = {}) => {
      const { message, fatal = false } = properties;
      const sent =
        destination === 'crash'
          ? send('exception', { description: String(message), fatal })
          : send(destination === 'backend' ? name : `${destination}_${name}`, properties);
      sent.catch((error) => console.warn(`The event ${name} cannot be sent`, error));
    },
  };
}
