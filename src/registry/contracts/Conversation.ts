import type { Observable } from 'rxjs';
import type { Timestamp } from '../../backend/Timestamp';

/** What players write, and what happens in the game or the group. */
export type ChatTab = 'chat' | 'updates';

/** What the messages of games and groups have in common. */
export interface AnyMessage {
  readonly type: string;
  readonly time: Timestamp;
  /** One a player. */
  readonly reactions?: Readonly<Record<string, string>> | undefined;
}

/** A message with the id of its document. */
export interface ChatItem<Message extends AnyMessage = AnyMessage> {
  readonly id: string;
  readonly message: Message;
}

/** The chat of one game or group. Writes show at once, wait for the connection, and fail only when they are refused. */
export interface Conversation<Message extends AnyMessage> {
  /** The newest ones of a tab, the newest first, and again at each change. */
  messages(tab: ChatTab, count: number): Observable<readonly ChatItem<Message>[]>;
  /** Undefined when there is none of that id. */
  fetchMessage(messageId: string): Promise<ChatItem<Message> | undefined>;

  /**
   * The backend sets its time. Returns its id at once, and whether it was taken. Whoever sends it again gives it the
   * same id.
   */
  post(message: Message, id?: string): { readonly id: string; readonly stored: Promise<void> };
  /** Resolves when the player's message has arrived; undefined when it is not on its way any more. */
  arrival(messageId: string): Promise<void> | undefined;
  /** Changes the player's own reaction alone. */
  react(messageId: string, reaction: string | undefined): Promise<void>;
  /** Likes a drawing; the announcement tells so in the chat. */
  like(messageId: string, announcement: Message): Promise<void>;
  /** Takes a like back, with its announcement. */
  unlike(messageId: string, announcementId: string): Promise<void>;

  /** How many messages of others the player hasn't seen; no more than a badge can show. */
  unread(tab: ChatTab): Observable<number>;
  /** The player has seen everything up to this message, on all their phones. */
  markRead(tab: ChatTab, newest: ChatItem<Message>): Promise<void>;
}
