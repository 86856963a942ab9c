import type { Timestamp } from '../../backend/Timestamp';
import { serviceKey } from '../Registry';

export interface TimedEvent {
  readonly start: Timestamp;
  readonly end: Timestamp;
  /** The player has begun it, on this device or elsewhere. */
  readonly isStarted: boolean;
}

/** What the events tell those who point at them. */
export interface EventsService {
  /** Waits until the events are known. */
  loadedEvents(): Promise<readonly TimedEvent[]>;
}
export const EventsService = serviceKey<EventsService>('EventsService');
