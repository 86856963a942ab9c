import {
  catchError,
  combineLatest,
  distinctUntilChanged,
  firstValueFrom,
  map,
  merge,
  type Observable,
  of,
  ReplaySubject,
  startWith,
  switchMap,
  timer,
} from 'rxjs';
import { clockJumps } from '../../backend/clock';
import type { Documents } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { openBox } from '../../device/boxes';
import { documentPath } from '../../records/documentPath';
import { type EventEntry, eventProgressShape, noEventProgress } from '../../records/events/EventRecord';
import { asFields, optional, readTexts } from '../../records/fields';
import type { EventsService, PreparedLevel } from '../../registry/contracts/EventsService';
import type { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import type { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import type { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { Disposer } from '../../state/Disposer';
import { loadOnce } from '../../state/loadOnce';
import { whenStill } from '../../state/waits';
import { openCollection } from '../openCollection';
import { liveDocument } from '../streams';
import { isFinished, type LevelOutcome, orderEvents, rewardsOf } from './eventRules';
import { type LevelCheckpoint, LevelCheckpoints } from './LevelCheckpoints';

interface LiveEventsOptions {
  readonly playerId: string;
  readonly documents: Documents;
  readonly config: Pick<RemoteConfigService, 'getRemoteString' | 'configUpdates'>;
  readonly preferences: PreferenceStore;
  readonly progression: Pick<LevelProgressionService, 'grantRewards' | 'saveEventScoreIn'>;
}

/** Milliseconds between two checks which events have started or ended. */
const recheckTime = 60_000;
/** Number of levels that are loaded in advance and can be played offline. */
const levelsAhead = 3;

export class LiveEvents implements EventsService {
  private readonly resources = new Disposer();
  private readonly published = new ReplaySubject<readonly EventEntry[]>(1);
  private readonly checkpoints: LevelCheckpoints;
  private readonly box = openBox('__guessRushEvent');
  private held: readonly EventEntry[] = [];

  readonly entries: Observable<readonly EventEntry[]> = this.published;

  constructor(private readonly options: LiveEventsOptions) {
    const { playerId, preferences, config } = options;
    this.checkpoints = new LevelCheckpoints(playerId, this.box, preferences);
    const ids = config.configUpdates.pipe(
      startWith('event'),
      switchMap(() => config.getRemoteString('scrawlix_events')),
      map(readEventIds),
      distinctUntilChanged((one, other) => one.join() === other.join()),
    );
    const known = ids.pipe(switchMap((ids) => (ids.length > 0 ? this.watchEntries(ids) : of([]))));
    this.resources.add(
      combineLatest([known, merge(timer(0, recheckTime), clockJumps)]).subscribe(([entries]) => {
        this.held = entries;
        this.published.next(orderEvents(entries, Timestamp.now()));
      }),
    );
    void this.loadedEvents().then((entries) => {
      if (entries.length > 0) void this.checkpoints.prune(this.held.map(({ event }) => event.id));
    });
  }

  loadedEvents(): Promise<readonly EventEntry[]> {
    return firstValueFrom(this.entries, { defaultValue: [] });
  }

  async hasPlayed(): Promise<boolean> {
    const { documents, playerId } = this.options;
    const played = await openCollection(documents, 'private_user/events', playerId).query({ limit: 1 });
    return played.length > 0;
  }

  entry(eventId: string): EventEntry | undefined {
    return this.held.find(({ event }) => event.id === eventId);
  }

  async prepareLevel(entry: EventEntry): Promise<PreparedLevel> {
    const { event, progress } = entry;
    const [drawing, place] = await Promise.all([
      this.fetchDrawing(event.id, event.data.levels[progress.level]?.drawingId ?? ''),
      this.checkpoints.find(entry),
    ]);
    return { drawing, ...place };
  }

  preloadLevels({ event, progress }: EventEntry): void {
    const levels = event.data.levels.slice(progress.level + 1, progress.level + 1 + levelsAhead);
    void whenStill()
      .then(() => Promise.all(levels.map(({ drawingId }) => this.fetchDrawing(event.id, drawingId))))
      // Loaded again when the level is opened.
      .catch(() => {});
  }

  saveCheckpoint(eventId: string, checkpoint: LevelCheckpoint): void {
    void this.checkpoints.keep(eventId, checkpoint);
  }

  storeLevel({ event }: EventEntry, outcome: LevelOutcome): Promise<boolean> {
    const { playerId, progression } = this.options;
    const { progress } = outcome;
    const path = documentPath('private_user/events', playerId, event.id);
    return progression.grantRewards(rewardsOf(outcome), 'guessRush', (batch) => {
      batch.set(path, eventProgressShape.write(progress));
      if (isFinished({ event, progress })) progression.saveEventScoreIn(batch, event.type, progress.token);
    });
  }

  close(): void {
    this.resources.dispose();
    this.published.complete();
  }

  /**
   * Leaves out events that can't be read, or whose progress can't: playing them would overwrite the stored progress.
   */
  private watchEntries(ids: readonly string[]): Observable<EventEntry[]> {
    const { documents, playerId } = this.options;
    const events = openCollection(documents, 'events');
    const progress = openCollection(documents, 'private_user/events', playerId);
    const entries = ids.map((id) =>
      combineLatest([
        liveDocument(events, id),
        liveDocument(progress, id),
        this.box.watch(this.checkpoints.keyOf(id)).pipe(catchError(() => of(undefined))),
      ]).pipe(
        map(([event, progress = noEventProgress, saved]): EventEntry[] => {
          if (!event || event.type === 'unknown') return [];
          return [{ event, progress, isStarted: progress.level > 0 || (saved?.started ?? false) }];
        }),
        catchError(() => of([])),
      ),
    );
    return combineLatest(entries).pipe(map((found) => found.flat()));
  }

  private readonly fetchDrawing = loadOnce(async (eventId: string, drawingId: string) => {
    const drawing = await openCollection(this.options.documents, 'events/drawings', eventId).get(drawingId);
    if (!drawing) throw new Error(`The drawing ${drawingId} of the event ${eventId} is missing`);
    return drawing;
  });
}

/** Returns no events if the operator's text isn't a valid list of ids. */
function readEventIds(text: string): readonly string[] {
  try {
    return optional(asFields(JSON.parse(text)), 'eventIds', readTexts, []);
  } catch {
    return [];
  }
}
