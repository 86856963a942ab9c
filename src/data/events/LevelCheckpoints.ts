import type { Box, EventProgress } from '../../device/boxes';
import type { EventType } from '../../records/enumerations';
import type { EventEntry } from '../../records/events/EventRecord';
import type { PreferenceStore } from '../../registry/contracts/PreferenceStore';

/** How far a level has been played. */
export interface LevelCheckpoint {
  readonly level: number;
  readonly secondsLeft: number;
  /** How many commands of the drawing have been seen. */
  readonly replayPosition: number;
  /** Extra time was bought. */
  readonly isExtended: boolean;
}

/** A level that was left in its last moment would be over before the player sees it again. */
const minSeconds = 3;

const shownKeys: Readonly<Record<EventType, string>> = {
  guessWord: 'guess_rush_ftue_shown',
  guessIdioms: 'guess_idiom_ftue_shown',
  unknown: '',
};

/** Where this device's players stand in the levels that they have left. What can't be kept is begun anew. */
export class LevelCheckpoints {
  constructor(
    private readonly playerId: string,
    private readonly box: Box<EventProgress>,
    private readonly preferences: Pick<PreferenceStore, 'prefGetBool' | 'prefSetBool'>,
  ) {}

  keyOf(eventId: string): string {
    return `${this.playerId}/${eventId}`;
  }

  /** The place in the next level, and whether the player has still to be told how such events are played. */
  async find({ event, progress }: EventEntry): Promise<LevelCheckpoint & { readonly isNew: boolean }> {
    const { level } = progress;
    const kept = await this.box.get(this.keyOf(event.id)).catch(() => undefined);
    const shownKey = `${shownKeys[event.type]}_${this.playerId}`;
    const wasShown = kept?.started ?? this.preferences.prefGetBool(shownKey) ?? false;
    const isNew = level === 0 && !wasShown;
    if (isNew) void this.preferences.prefSetBool(shownKey, true);
    const timeout = event.data.levels[level]?.timeout ?? 0;
    const fresh = { level, secondsLeft: timeout, replayPosition: 0, isExtended: false, isNew };
    if (kept?.levelMarker !== level || kept.timerSeconds === undefined) return fresh;
    return {
      ...fresh,
      secondsLeft: kept.timerSeconds > 0 ? Math.max(minSeconds, kept.timerSeconds) : 0,
      replayPosition: kept.replayPosition ?? 0,
      isExtended: kept.isExtended ?? false,
    };
  }

  async keep(
    eventId: string,
    { level, secondsLeft, replayPosition, isExtended }: LevelCheckpoint,
  ): Promise<void> {
    const record = {
      started: true,
      levelMarker: level,
      timerSeconds: secondsLeft,
      replayPosition,
      isExtended,
    };
    await this.box.put(this.keyOf(eventId), record).catch(() => {});
  }

  /** Forgets the events that are over, whoever played them. */
  async prune(eventIds: readonly string[]): Promise<void> {
    const isOver = (key: string) => !eventIds.includes(key.slice(key.indexOf('/') + 1));
    const keys = await this.box.keys().catch(() => []);
    await Promise.all(keys.filter(isOver).map((key) => this.box.delete(key).catch(() => {})));
  }
}
