import type { Observable } from 'rxjs';
import type { LevelOutcome } from '../../data/events/eventRules';
import type { LevelCheckpoint } from '../../data/events/LevelCheckpoints';
import type { EventDrawing } from '../../records/DrawingData';
import type { EventEntry } from '../../records/events/EventRecord';
import { serviceKey } from '../Registry';

/** Everything that is needed to play a level. */
export interface PreparedLevel extends LevelCheckpoint {
  readonly drawing: EventDrawing;
  /** True if this is the player's first event of its kind. */
  readonly isNew: boolean;
}

/** The timed events, and the player's progress in each. */
export interface EventsService {
  /** Emits the events in the order in which they are offered, as soon as they are loaded, then every change. */
  readonly entries: Observable<readonly EventEntry[]>;
  /** Resolves when the events are loaded. */
  loadedEvents(): Promise<readonly EventEntry[]>;
  /** Returns whether the player has ever completed a level, also in events that are over. */
  hasPlayed(): Promise<boolean>;
  /** Returns the event with the player's current progress. */
  entry(eventId: string): EventEntry | undefined;

  /**
   * Returns the player's next level, with the progress saved on this device. Fails offline, unless the level is
   * loaded already.
   */
  prepareLevel(entry: EventEntry): Promise<PreparedLevel>;
  /** Loads the drawings of the levels after this one. */
  preloadLevels(entry: EventEntry): void;
  /** Saves the progress within a level on this device. */
  saveCheckpoint(eventId: string, checkpoint: LevelCheckpoint): void;
  /**
   * Saves the progress together with its rewards, exactly once. Works offline. Resolves to false if the backend refused
   * it.
   */
  storeLevel(entry: EventEntry, outcome: LevelOutcome): Promise<boolean>;
}
export const EventsService = serviceKey<EventsService>('EventsService');
