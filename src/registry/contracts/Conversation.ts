import type { Observable } from 'rxjs';
import type { Timestamp } from '../../backend/Timestamp';

/** 'chat' has the players' own messages, 'updates' what happened in the game or group. */
export type ChatTab = 'chat' | 'updates';

/** Fields that messages of games and of groups have in common. */
export interface AnyMessage {
  readonly type: string;
  readonly time: Timestamp;
  /** Reactions by the id of the player, one each. */
  readonly reactions?: Readonly<Record<string, string>> | undefined;
}

/** A message with the id of its document. */
export interface ChatItem<Message extends AnyMessage = AnyMessage> {
  readonly id: string;
  readonly message: Message;
}

/**
 * The chat of one game or group. Writes show at once, wait for a connection, and fail only if the backend refuses
 * them.
 */
export interface Conversation<Message extends AnyMessage> {
  /** Emits the newest messages of a tab, newest first, and again after each change. */
  messages(tab: ChatTab, count: number): Observable<readonly ChatItem<Message>[]>;
  /** Returns undefined if there is no such message. */
  fetchMessage(messageId: string): Promise<ChatItem<Message> | undefined>;

  /**
   * Posts a message, whose time the backend sets. Returns its id at once, and a promise that fails if the message is
   * refused. Pass the id again to retry without posting twice.
   */
  post(message: Message, id?: string): { readonly id: string; readonly stored: Promise<void> };
  /** Resolves when the player's message has reached the backend. Returns undefined if it isn't being sent. */
  arrival(messageId: string): Promise<void> | undefined;
  /** Sets the player's own reaction, or removes it. */
  react(messageId: string, reaction: string | undefined): Promise<void>;
  /** Likes a drawing and posts `announcement`, which mentions it in the chat. */
  like(messageId: string, announcement: Message): Promise<void>;
  /** Removes a like and its announcement. */
  unlike(messageId: string, announcementId: string): Promise<void>;

  /** Emits the number of unread messages of others, up to the highest number that a badge can show. */
  unread(tab: ChatTab): Observable<number>;
  /** Marks everything up to this message as read, on all the player's phones. */
  markRead(tab: ChatTab, newest: ChatItem<Message>): Promise<void>;
}
