import type { Box, EventProgress } from '../../device/boxes';
import type { EventType } from '../../records/enumerations';
import type { EventEntry } from '../../records/events/EventRecord';
import type { PreferenceStore } from '../../registry/contracts/PreferenceStore';

/** Saved progress within a level. */
export interface LevelCheckpoint {
  readonly level: number;
  readonly secondsLeft: number;
  /** Number of drawing commands that have been replayed. */
  readonly replayPosition: number;
  /** True if the player has bought extra time. */
  readonly isExtended: boolean;
}

/**
 * A level left in its last moment continues with this much time. With less, it would be over before the player sees
 * it again.
 */
const minSeconds = 3;

const shownKeys: Readonly<Record<EventType, string>> = {
  guessWord: 'guess_rush_ftue_shown',
  guessIdioms: 'guess_idiom_ftue_shown',
  unknown: '',
};

/**
 * Saves on this device how far players got in levels that they have left. If that fails, the level starts from the
 * beginning.
 */
export class LevelCheckpoints {
  constructor(
    private readonly playerId: string,
    private readonly box: Box<EventProgress>,
    private readonly preferences: Pick<PreferenceStore, 'prefGetBool' | 'prefSetBool'>,
  ) {}

  keyOf(eventId: string): string {
    return `${this.playerId}/${eventId}`;
  }

  /**
   * Returns the progress in the current level. `isNew` is true if the player hasn't seen the introduction to this
   * type of event yet.
   */
  async find({ event, progress }: EventEntry): Promise<LevelCheckpoint & { readonly isNew: boolean }> {
    const { level } = progress;
    const saved = await this.box.get(this.keyOf(event.id)).catch(() => undefined);
    const shownKey = `${shownKeys[event.type]}_${this.playerId}`;
    const wasShown = saved?.started ?? this.preferences.prefGetBool(shownKey) ?? false;
    const isNew = level === 0 && !wasShown;
    const timeout = event.data.levels[level]?.timeout ?? 0;
    const fresh = { level, secondsLeft: timeout, replayPosition: 0, isExtended: false, isNew };
    if (isNew) {
      void this.preferences.prefSetBool(shownKey, true);
      // A player who leaves during the introduction sees it again.
      void this.keep(event.id, fresh, false);
    }
    if (saved?.levelMarker !== level || saved.timerSeconds === undefined) return fresh;
    return {
      ...fresh,
      secondsLeft: saved.timerSeconds > 0 ? Math.max(minSeconds, saved.timerSeconds) : 0,
      replayPosition: saved.replayPosition ?? 0,
      isExtended: saved.isExtended ?? false,
    };
  }

  async keep(
    eventId: string,
    { level, secondsLeft, replayPosition, isExtended }: LevelCheckpoint,
    started = true,
  ): Promise<void> {
    const record = {
      started,
      levelMarker: level,
      timerSeconds: secondsLeft,
      replayPosition,
      isExtended,
    };
    await this.box.put(this.keyOf(eventId), record).catch(() => {});
  }

  /** Deletes the checkpoints of all events except these, for all players on this device. */
  async prune(eventIds: readonly string[]): Promise<void> {
    const isOver = (key: string) => !eventIds.includes(key.slice(key.indexOf('/') + 1));
    const keys = await this.box.keys().catch(() => []);
    await Promise.all(keys.filter(isOver).map((key) => this.box.delete(key).catch(() => {})));
  }
}
