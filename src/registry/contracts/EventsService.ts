import type { Observable } from 'rxjs';
import type { LevelOutcome } from '../../data/events/eventRules';
import type { LevelCheckpoint } from '../../data/events/LevelCheckpoints';
import type { EventDrawing } from '../../records/DrawingData';
import type { EventEntry } from '../../records/events/EventRecord';
import { serviceKey } from '../Registry';

/** What there is to play a level with. */
export interface PreparedLevel extends LevelCheckpoint {
  readonly drawing: EventDrawing;
  /** The player meets events of this kind for the first time. */
  readonly isNew: boolean;
}

/** The timed events, and how far the player has come in each. */
export interface EventsService {
  /** In the order in which they are offered: latest first, from the moment they are known. */
  readonly entries: Observable<readonly EventEntry[]>;
  /** Waits until the events are known. */
  loadedEvents(): Promise<readonly EventEntry[]>;
  /** As it stands now. */
  entry(eventId: string): EventEntry | undefined;

  /** The player's next level, where they left it on this device. Fails offline, unless it is there already. */
  prepareLevel(entry: EventEntry): Promise<PreparedLevel>;
  /** Fetches the drawings of the levels after this one. */
  preloadLevels(entry: EventEntry): void;
  /** Remembers on this device how far a level has been played. */
  saveCheckpoint(eventId: string, checkpoint: LevelCheckpoint): void;
  /** Stores the progress and all that it has won, together or not at all, once; also offline. */
  storeLevel(entry: EventEntry, outcome: LevelOutcome): void;
}
export const EventsService = serviceKey<EventsService>('EventsService');
