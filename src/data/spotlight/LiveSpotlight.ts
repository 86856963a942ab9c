import { concat, type Observable, of, startWith, switchMap, timer } from 'rxjs';
import { clockJumps, nowMillis } from '../../backend/clock';
import type { Documents } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import type { DrawingData } from '../../records/DrawingData';
import {
  isSpotlightLive,
  newSpotlightEntry,
  type SpotlightItem,
  spotlightShape,
} from '../../records/SpotlightEntry';
import { TrackingEvent } from '../../records/tracking';
import { where } from '../../records/where';
import type { SpotlightService } from '../../registry/contracts/SpotlightService';
import { Disposer } from '../../state/Disposer';
import { inTime } from '../../state/waits';
import { type Collection, openCollection } from '../openCollection';
import { liveQuery, SharedStreams } from '../streams';
import { writeEach } from '../writeEach';

/** Milliseconds to wait for a write. A slower one counts as done, since offline writes are saved and sent later. */
const writeTimeout = 4000;

export interface LiveSpotlightOptions {
  readonly playerId: string;
  readonly documents: Documents;
  readonly fetchDrawingById: (drawingId: string) => Promise<DrawingData>;
  readonly logEvent: (event: TrackingEvent, properties: Readonly<Record<string, unknown>>) => void;
}

export class LiveSpotlight implements SpotlightService {
  readonly pageDuration = 10_000;
  private readonly resources = new Disposer();
  private readonly entries: Collection<'spotlight'>;
  private readonly streams: SharedStreams<readonly SpotlightItem[]>;
  private own: readonly SpotlightItem[] = [];

  constructor(private readonly options: LiveSpotlightOptions) {
    this.entries = openCollection(options.documents, 'spotlight');
    this.streams = new SharedStreams((playerId) =>
      clockJumps.pipe(
        startWith(undefined),
        switchMap(() => liveQuery(this.entries, liveEntriesOf(playerId))),
        switchMap(untilExpiry),
      ),
    );
    this.resources.add(
      this.liveSpotlightEntriesOf(options.playerId).subscribe({
        next: (items) => {
          this.own = items;
        },
        error: (error) => console.error('The own Spotlight cannot be followed', error),
      }),
    );
  }

  close(): void {
    this.resources.dispose();
    this.streams.close();
  }

  liveSpotlightEntriesOf(playerId: string): Observable<readonly SpotlightItem[]> {
    return playerId === '' ? of([]) : this.streams.of(playerId);
  }

  isInSpotlight(drawingId: string): boolean {
    return this.own.some(({ entry }) => entry.drawingId === drawingId && isSpotlightLive(entry));
  }

  async addToSpotlight(
    drawings: readonly { readonly id: string; readonly word: string }[],
  ): Promise<boolean> {
    for (const { id, word } of drawings) this.log(TrackingEvent.spotlightAdd, id, word);
    return this.attempt('addDrawingToSpotlight', () =>
      writeEach(this.options.documents, drawings, (batch, { id }) => {
        const entry = newSpotlightEntry(id, this.options.playerId);
        batch.set(this.entries.document(id), spotlightShape.write(entry));
      }),
    );
  }

  async markSpotlightViewed(drawingId: string): Promise<boolean> {
    // The view is stored first, so that it doesn't overwrite a reaction that follows at once.
    const isStored = this.updateSpotlightView(drawingId, null);
    void this.logDrawing(TrackingEvent.spotlightView, drawingId);
    return isStored;
  }

  async reactToSpotlight(drawingId: string, emoji: string): Promise<boolean> {
    const isStored = await this.updateSpotlightView(drawingId, emoji);
    void this.logDrawing(TrackingEvent.spotlightLike, drawingId);
    return isStored;
  }

  deleteDrawingFromSpotlight(drawingId: string): Promise<boolean> {
    return this.attempt('deleteDrawingFromSpotlight', () => this.entries.delete(drawingId));
  }

  private updateSpotlightView(drawingId: string, value: string | null): Promise<boolean> {
    return this.attempt('updateSpotlightView', () =>
      this.entries.update(drawingId, { viewers: { [this.options.playerId]: value } }),
    );
  }

  private async logDrawing(event: TrackingEvent, drawingId: string): Promise<void> {
    try {
      const { meta } = await this.options.fetchDrawingById(drawingId);
      this.log(event, drawingId, meta.word.word);
    } catch (error) {
      console.error(`The drawing ${drawingId} cannot be read`, error);
    }
  }

  private log(event: TrackingEvent, drawingId: string, word: string): void {
    this.options.logEvent(event, { drawing_id: drawingId, word: word.toUpperCase() });
  }

  private async attempt(operation: string, run: () => Promise<void>): Promise<boolean> {
    try {
      await inTime(writeTimeout, run());
      return true;
    } catch (error) {
      console.error(`Exception ${operation}:`, error);
      return false;
    }
  }
}

const liveEntriesOf = (playerId: string) => ({
  where: [
    where('spotlight', 'playerId', '==', playerId),
    where('spotlight', 'expiryAt', '>', Timestamp.now()),
  ],
});

/** Emits the entries that are live, and again whenever one of them expires. */
function untilExpiry(items: readonly SpotlightItem[]): Observable<readonly SpotlightItem[]> {
  const live = items.filter(({ entry }) => isSpotlightLive(entry));
  if (live.length === 0) return of(live);
  const next = Math.min(...live.map(({ entry }) => entry.expiryAt.toMillis()));
  const changes = timer(Math.max(next - nowMillis(), 0) + 1).pipe(switchMap(() => untilExpiry(live)));
  return concat(of(live), changes);
}
