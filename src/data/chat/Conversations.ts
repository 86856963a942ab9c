import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
} from 'rxjs';
import { nowMillis } from '../../backend/clock';
import { type Documents, deleteField, type Filter, type WriteMap } from '../../backend/Documents';
import type { FieldChanges } from '../../backend/FieldChanges';
import type { FieldPath } from '../../backend/FieldPath';
import { Timestamp } from '../../backend/Timestamp';
import type { TypedCollection } from '../../backend/TypedCollection';
import type { AnyMessage, ChatItem, ChatTab, Conversation } from '../../registry/contracts/Conversation';
import { liveQuery, SharedStreams } from '../streams';
import type { ReadMarks } from './ReadMarks';

/** Which types of message belong to each tab: one filter for each live query. */
type Tabs<Stored> = Readonly<Record<ChatTab, readonly Filter<Stored>[]>>;

/** A player's reaction or like, or its removal. */
export type Mark = string | ReturnType<typeof deleteField>;

/** How the chats of games and those of groups differ in the backend. */
export interface ConversationsOptions<Message extends AnyMessage, Stored> {
  readonly documents: Documents;
  readonly playerId: string;
  readonly marks: ReadMarks;
  readonly open: (chatId: string) => TypedCollection<ChatItem<Message>, Stored>;
  /** With the time at which the backend stores it: a phone may send a message late. */
  readonly write: (message: Message) => WriteMap;
  readonly setReaction: (reaction: Mark) => FieldChanges<Stored>;
  /** A like is stored as the id of the message that announces it. */
  readonly setLike: (announcementId: Mark) => FieldChanges<Stored>;
  readonly timeField: FieldPath<Stored>;
  readonly shown: Tabs<Stored>;
  /** What counts as unread. */
  readonly counted: Tabs<Stored>;
  /** Whether the player has written or done it. */
  readonly isOwn: (message: Message) => boolean;
  /** Nothing from before is the player's business. */
  readonly since?: (chatId: string) => Observable<Timestamp>;
}

/** A badge shows "99+" from there on. */
const maxCounted = 100;
/** For who has read nothing yet. */
const firstDays = 7 * 24 * 3_600_000;

/** The chats of the player's games, or those of their groups. */
export class Conversations<Message extends AnyMessage, Stored> {
  /** Everybody who shows a count shares one live query. */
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
        return { id, stored: documents.set(messages.document(id), write(message)) };
      },
      arrival: (id) => documents.pendingWrites(messages.document(id)),
      react: (id, reaction) => messages.update(id, setReaction(reaction ?? deleteField())),
      like: async (id, announcement) => {
        const announcementId = documents.newId();
        await documents
          .batch()
          .set(messages.document(announcementId), write(announcement))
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
          queries.map((types) => this.query(chatId, types, since ? [since] : [], count)),
          count,
        ),
      ),
    );
  }

  private count(chatId: string, tab: ChatTab): Observable<number> {
    const { marks, counted, isOwn } = this.options;
    const readTime = marks.of(chatId).pipe(
      map((state) => (tab === 'chat' ? state?.readTime : state?.updateReadTime)),
      distinctUntilChanged((one, other) => (one && other ? one.equals(other) : one === other)),
    );
    return combineLatest([readTime, this.since(chatId)]).pipe(
      switchMap(([read, since]) => {
        const from = read ?? since ?? Timestamp.fromMillis(nowMillis() - firstDays);
        const after = [from, ...(since ? [since] : [])];
        return combineLatest(counted[tab].map((types) => this.query(chatId, types, after, maxCounted)));
      }),
      map((lists) => lists.flat().filter(({ message }) => !isOwn(message)).length),
    );
  }

  private query(
    chatId: string,
    types: Filter<Stored>,
    after: readonly Timestamp[],
    limit: number,
  ): Observable<readonly ChatItem<Message>[]> {
    const { open, timeField } = this.options;
    return liveQuery(open(chatId), {
      where: [types, ...after.map((value) => ({ field: timeField, is: '>', value }) as const)],
      orderBy: [{ field: timeField, descending: true }],
      limit,
    });
  }

  private since(chatId: string): Observable<Timestamp | undefined> {
    return this.options.since?.(chatId) ?? of(undefined);
  }
}

/**
 * Shows what has come; a list that is slow doesn't hold the others back. A list that came back full may go on further
 * down, so nothing older than its end is shown: the reader would miss what is still to come between.
 */
function mergeNewestFirst<Item extends ChatItem>(
  lists: readonly Observable<readonly Item[]>[],
  limit: number,
): Observable<readonly Item[]> {
  if (lists.length === 1) return lists[0]!;
  return combineLatest(lists.map((list) => list.pipe(startWith(undefined)))).pipe(
    filter((found) => found.some((list) => list !== undefined)),
    map((found) => {
      const known = found.filter((list) => list !== undefined);
      const ends = known.filter((list) => list.length >= limit).map((list) => list.at(-1)!.message.time);
      return known
        .flat()
        .filter(({ message }) => ends.every((end) => message.time.compare(end) >= 0))
        .sort((one, other) => other.message.time.compare(one.message.time) || (one.id < other.id ? 1 : -1));
    }),
  );
}
