import {
  catchError,
  combineLatest,
  distinctUntilChanged,
  firstValueFrom,
  map,
  type Observable,
  of,
} from 'rxjs';
import type { Documents } from '../../backend/Documents';
import type { Box, ChatLogRecord } from '../../device/boxes';
import { emptyReadState, type ReadState } from '../../records/ReadState';
import type { AnyMessage, ChatItem, ChatTab } from '../../registry/contracts/Conversation';
import { type Collection, openCollection } from '../openCollection';
import { liveDocument, SharedStreams } from '../streams';

export interface ReadMarksOptions {
  readonly documents: Documents;
  readonly playerId: string;
  readonly logs: 'games_v1/chat_logs' | 'groups/chat_logs';
  readonly box: Pick<Box<ChatLogRecord>, 'watch' | 'put'>;
}

/**
 * How far the player has read each chat. Saved on this phone, which shows it at once, and in the backend for the
 * player's other phones.
 */
export class ReadMarks {
  private readonly states: SharedStreams<ReadState | undefined>;
  /** Saved states that the streams may not have emitted yet. */
  private readonly saved = new Map<string, ReadState>();

  constructor(private readonly options: ReadMarksOptions) {
    this.states = new SharedStreams((chatId) => this.open(chatId));
  }

  close(): void {
    this.states.close();
  }

  /** Emits undefined while the player has read nothing. */
  of(chatId: string): Observable<ReadState | undefined> {
    return this.states.of(chatId);
  }

  /** Never moves a mark back, since the player may have read further on another phone. */
  async save(chatId: string, tab: ChatTab, { id, message: { time } }: ChatItem<AnyMessage>): Promise<void> {
    const known = await firstValueFrom(this.of(chatId));
    const before = furthest(known, this.saved.get(chatId)) ?? emptyReadState();
    const seen = tab === 'chat' ? before.readTime : before.updateReadTime;
    if (seen && seen.compare(time) >= 0) return;
    const state: ReadState =
      tab === 'chat'
        ? { ...before, lastRead: id, readTime: time }
        : { ...before, lastUpdateRead: id, updateReadTime: time };
    this.saved.set(chatId, state);
    const { box, playerId } = this.options;
    await Promise.all([
      box.put(this.keyOf(chatId), toLog(chatId, state)),
      this.logs(chatId).set(playerId, state),
    ]);
  }

  private open(chatId: string): Observable<ReadState | undefined> {
    const { box, playerId } = this.options;
    const here = box.watch(this.keyOf(chatId)).pipe(
      map((log) => log && fromLog(log)),
      catchError(() => of(undefined)),
    );
    const everywhere = liveDocument(this.logs(chatId), playerId).pipe(catchError(() => of(undefined)));
    return combineLatest([here, everywhere]).pipe(
      map(([one, other]) => furthest(one, other)),
      distinctUntilChanged(isSameMark),
    );
  }

  private logs(chatId: string): Collection<ReadMarksOptions['logs']> {
    return openCollection(this.options.documents, this.options.logs, chatId);
  }

  /** Contains the player's id, since several players may share a phone. */
  private keyOf(chatId: string): string {
    return `${this.options.playerId}:${chatId}`;
  }
}

function furthest(one?: ReadState, other?: ReadState): ReadState | undefined {
  if (!one || !other) return one ?? other;
  const chat = one.readTime.compare(other.readTime) >= 0 ? one : other;
  const isUpdateOlder = (one.updateReadTime?.toMillis() ?? 0) < (other.updateReadTime?.toMillis() ?? 0);
  const { lastUpdateRead, updateReadTime } = isUpdateOlder ? other : one;
  return { lastRead: chat.lastRead, readTime: chat.readTime, lastUpdateRead, updateReadTime };
}

const isSameMark = (one?: ReadState, other?: ReadState) =>
  one?.lastRead === other?.lastRead && one?.lastUpdateRead === other?.lastUpdateRead;

const toLog = (id: string, { lastUpdateRead, ...state }: ReadState): ChatLogRecord => ({
  id,
  lastRead: state.lastRead,
  readTime: state.readTime,
  ...(lastUpdateRead !== undefined && { lastReadUpdate: lastUpdateRead }),
  ...(state.updateReadTime && { updateReadTime: state.updateReadTime }),
});

const fromLog = ({ lastRead, readTime, lastReadUpdate, updateReadTime }: ChatLogRecord): ReadState => ({
  lastRead,
  readTime,
  lastUpdateRead: lastReadUpdate,
  updateReadTime,
});
