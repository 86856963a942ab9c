import {
  BehaviorSubject,
  combineLatest,
  defer,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  switchMap,
  tap,
} from 'rxjs';
import { nowMillis } from '../../backend/clock';
import {
  type AnyFields,
  type Documents,
  deleteField,
  type Filter,
  type WriteMap,
} from '../../backend/Documents';
import type { FieldChanges } from '../../backend/FieldChanges';
import type { FieldPath } from '../../backend/FieldPath';
import { Timestamp } from '../../backend/Timestamp';
import type { TypedCollection } from '../../backend/TypedCollection';
import type { AnyMessage, ChatItem, ChatTab, Conversation } from '../../registry/contracts/Conversation';
import { week } from '../../state/durations';
import { liveQuery, SharedStreams } from '../streams';
import type { ReadMarks } from './ReadMarks';

/** The message types of each tab: one filter for each live query. */
type Tabs<Stored> = Readonly<Record<ChatTab, readonly Filter<Stored>[]>>;

/** A player's reaction or like, or `deleteField()` to remove it. */
export type Mark = string | ReturnType<typeof deleteField>;

/** Differences between the chats of games and those of groups. */
export interface ConversationsOptions<Message extends AnyMessage, Stored> {
  readonly documents: Documents;
  readonly playerId: string;
  readonly marks: ReadMarks;
  readonly open: (chatId: string) => TypedCollection<ChatItem<Message>, Stored>;
  /** Returns the stored message. Its time must be the backend's, since a phone may send it much later. */
  readonly write: (message: Message) => WriteMap;
  readonly setReaction: (reaction: Mark) => FieldChanges<Stored>;
  /** A like is stored as the id of the message that announces it. */
  readonly setLike: (announcementId: Mark) => FieldChanges<Stored>;
  readonly timeField: FieldPath<Stored>;
  readonly shown: Tabs<Stored>;
  /** Messages that count as unread. */
  readonly counted: Tabs<Stored>;
  /** Returns true if the player wrote the message or caused it. */
  readonly isOwn: (message: Message) => boolean;
  /** Older messages are hidden from the player. */
  readonly since?: (chatId: string) => Observable<Timestamp>;
}

interface Bound {
  readonly is: '>' | '>=';
  readonly value: Timestamp;
}

/** From this number on a badge shows "99+". */
const maxCounted = 100;
/** Number of messages among which others' are counted at most. */
const maxSearched = 800;
/** Milliseconds for which older messages count as unread, for players who have read nothing yet. */
const firstDays = week;

/** The chats of the player's games, or those of the player's groups. */
export class Conversations<Message extends AnyMessage, Stored> {
  /** All views of a count share one live query. */
  private readonly counts: Readonly<Record<ChatTab, SharedStreams<number>>>;

  constructor(private readonly options: ConversationsOptions<Message, Stored>) {
    const countsOf = (tab: ChatTab) => new SharedStreams((chatId) => this.count(chatId, tab));
    this.counts = { chat: countsOf('chat'), updates: countsOf('updates') };
  }

  close(): void {
    this.counts.chat.close();
    this.counts.updates.close();
    this.options.marks.close();
  }

  unread(chatId: string, tab: ChatTab): Observable<number> {
    return this.counts[tab].of(chatId);
  }

  of(chatId: string): Conversation<Message> {
    const { documents, marks, write, setReaction, setLike } = this.options;
    const messages = this.options.open(chatId);
    return {
      messages: (tab, count) => this.newest(chatId, tab, count),
      fetchMessage: (id) => messages.get(id),
      post: (message, id = documents.newId()) => {
        return { id, stored: documents.set<AnyFields>(messages.document(id), write(message)) };
      },
      arrival: (id) => documents.pendingWrites(messages.document(id)),
      react: (id, reaction) => messages.update(id, setReaction(reaction ?? deleteField())),
      like: async (id, announcement) => {
        const announcementId = documents.newId();
        await documents
          .batch()
          .set<AnyFields>(messages.document(announcementId), write(announcement))
          .update(messages.document(id), setLike(announcementId))
          .commit();
      },
      unlike: async (id, announcementId) => {
        await documents
          .batch()
          .delete(messages.document(announcementId))
          .update(messages.document(id), setLike(deleteField()))
          .commit();
      },
      unread: (tab) => this.unread(chatId, tab),
      markRead: (tab, newest) => marks.save(chatId, tab, newest),
    };
  }

  private newest(chatId: string, tab: ChatTab, count: number): Observable<readonly ChatItem<Message>[]> {
    const queries = this.options.shown[tab];
    return this.since(chatId).pipe(
      switchMap((since) =>
        mergeNewestFirst(
          // The message that welcomes a player has the time of joining.
          queries.map((types) => this.query(chatId, types, since ? [{ is: '>=', value: since }] : [], count)),
          count,
        ),
      ),
    );
  }

  private count(chatId: string, tab: ChatTab): Observable<number> {
    const { marks, counted } = this.options;
    const readTime = marks.of(chatId).pipe(
      map((state) => (tab === 'chat' ? state?.readTime : state?.updateReadTime)),
      distinctUntilChanged((one, other) => (one && other ? one.equals(other) : one === other)),
    );
    return combineLatest([readTime, this.since(chatId)]).pipe(
      switchMap(([read, since]) => {
        const from = read ?? since ?? Timestamp.fromMillis(nowMillis() - firstDays);
        const after = [from, ...(since ? [since] : [])].map((value) => ({ is: '>', value }) as const);
        return combineLatest(counted[tab].map((types) => this.countOthers(chatId, types, after)));
      }),
      map((counts) => counts.reduce((sum, count) => sum + count, 0)),
    );
  }

  /** Searches further back as long as the player's own messages take the places of others'. */
  private countOthers(chatId: string, types: Filter<Stored>, after: readonly Bound[]): Observable<number> {
    const { isOwn } = this.options;
    return defer(() => {
      const limits = new BehaviorSubject(maxCounted);
      return limits.pipe(
        switchMap((limit) =>
          this.query(chatId, types, after, limit).pipe(
            map((found) => {
              const others = found.filter(({ message }) => !isOwn(message)).length;
              return {
                others,
                isEnough: others >= maxCounted || found.length < limit || limit >= maxSearched,
              };
            }),
            tap(({ isEnough }) => isEnough || limits.next(2 * limit)),
            filter(({ isEnough }) => isEnough),
          ),
        ),
        map(({ others }) => others),
      );
    });
  }

  private query(
    chatId: string,
    types: Filter<Stored>,
    after: readonly Bound[],
    limit: number,
  ): Observable<readonly ChatItem<Message>[]> {
    const { open, timeField } = this.options;
    return liveQuery(open(chatId), {
      where: [types, ...after.map((bound) => ({ field: timeField, ...bound }))],
      orderBy: [{ field: timeField, descending: true }],
      limit,
    });
  }

  private since(chatId: string): Observable<Timestamp | undefined> {
    return this.options.since?.(chatId) ?? of(undefined);
  }
}

/**
 * Merges the lists, newest message first. Waits until all of them are loaded, or messages of a list that is late would
 * vanish while a longer part of the chat is fetched. A list that has reached the limit may continue, so messages older
 * than its last one are left out: the player would miss what lies in between.
 */
function mergeNewestFirst<Item extends ChatItem>(
  lists: readonly Observable<readonly Item[]>[],
  limit: number,
): Observable<readonly Item[]> {
  if (lists.length === 1) return lists[0]!;
  return combineLatest(lists).pipe(
    map((found) => {
      const ends = found.filter((list) => list.length >= limit).map((list) => list.at(-1)!.message.time);
      return found
        .flat()
        .filter(({ message }) => ends.every((end) => message.time.compare(end) >= 0))
        .sort((one, other) => other.message.time.compare(one.message.time) || (one.id < other.id ? 1 : -1));
    }),
  );
}
