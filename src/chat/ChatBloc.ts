import { BackendError } from '../backend/BackendError';
import { Timestamp } from '../backend/Timestamp';
import type { AnyMessage, ChatItem, ChatTab, Conversation } from '../registry/contracts/Conversation';
import { Bloc } from '../state/Bloc';
import type { Release } from '../state/Disposer';
import { showToast } from '../ui/overlays/toasts';
import { playSound } from '../ui/playSound';
import type { MessageKinds } from './MessageKind';

export interface ChatOptions<Message extends AnyMessage> {
  /** Id of the game or group. */
  readonly id: string;
  readonly playerId: string;
  readonly conversation: Conversation<Message>;
  readonly kinds: MessageKinds<Message>;
  readonly newText: (text: string, replyToId: string | undefined) => Message;
  /** Returns the message that tells the others about the player's like. */
  readonly newLike: (liked: ChatItem<Message>) => Promise<Message>;
  /** Maps each player who likes the drawing to the message that announced the like. */
  readonly likesOf: (message: Message) => Readonly<Record<string, string>> | undefined;
  /** Returns a message to show above the oldest one, or undefined if that one says it already. */
  readonly beginning?: (oldest: Message | undefined) => Message | undefined;
  /** False while the player has muted the chat. */
  readonly isOpen: () => boolean;
  readonly onSent?: () => void;
}

export interface ChatList<Message extends AnyMessage> {
  /** Newest first. Undefined until they are loaded. */
  readonly items?: readonly ChatItem<Message>[];
  /** True if all messages are loaded. */
  readonly isWhole: boolean;
  readonly hasFailed: boolean;
}

export interface ChatState<Message extends AnyMessage> {
  readonly tab: ChatTab;
  readonly chat: ChatList<Message>;
  readonly updates: ChatList<Message>;
  /** The message to which the next text replies. */
  readonly replyTo?: ChatItem<Message>;
  /** The message to scroll to. */
  readonly target?: { readonly id: string };
  /** A text that could not be sent. It returns to the input field. */
  readonly returned?: { readonly text: string };
}

export type ChatEvent<Message extends AnyMessage> =
  | { readonly type: 'TabSelectedEvent'; readonly tab: ChatTab }
  /** Tells if the chat is visible. Messages are marked as read only while it is. */
  | { readonly type: 'SightEvent'; readonly inSight: boolean }
  | { readonly type: 'ReplyEvent'; readonly to: ChatItem<Message> | undefined }
  | { readonly type: 'SendTextEvent'; readonly text: string }
  | { readonly type: 'ReactEvent'; readonly messageId: string; readonly reaction: string }
  /** Likes the drawing of a message, or removes the like. */
  | { readonly type: 'LikeEvent'; readonly messageId: string }
  | { readonly type: 'FindMessageEvent'; readonly messageId: string; readonly tab: ChatTab }
  | { readonly type: 'OlderWantedEvent'; readonly tab: ChatTab }
  | { readonly type: 'TryAgainEvent' };

const firstPage = 100;
const retryTime = 5000;
const unknownList = { isWhole: false, hasFailed: false };

/** State of an open chat, for games and groups. */
export class ChatBloc<Message extends AnyMessage> extends Bloc<ChatEvent<Message>, ChatState<Message>> {
  private readonly followed = new Map<ChatTab, { readonly count: number; readonly release: Release }>();
  private readonly liking = new Set<string>();
  private inSight = true;
  private lastHeard = Timestamp.now();
  /** Ids of messages that were sent from here, which play no sound. */
  private readonly sent = new Set<string>();
  private wanted: { readonly id: string; readonly tab: ChatTab } | undefined;

  constructor(readonly options: ChatOptions<Message>) {
    super({ tab: 'chat', chat: unknownList, updates: unknownList });
    this.follow('chat', firstPage);
    this.follow('updates', firstPage);
  }

  find(messageId: string): ChatItem<Message> | undefined {
    const { chat, updates } = this.state;
    return [chat, updates].flatMap(({ items = [] }) => items).find(({ id }) => id === messageId);
  }

  protected handle(event: ChatEvent<Message>): void | Promise<void> {
    switch (event.type) {
      case 'TabSelectedEvent':
        return this.select(event.tab);
      case 'SightEvent':
        this.inSight = event.inSight;
        return this.markRead();
      case 'ReplyEvent':
        this.select('chat');
        // A copy, so that the input field gets the focus again if it was already the same message.
        return this.emit({ ...this.state, replyTo: event.to && { ...event.to } });
      case 'SendTextEvent':
        return this.send(event.text.trim());
      case 'ReactEvent':
        return this.react(event.messageId, event.reaction);
      case 'LikeEvent':
        return this.like(event.messageId);
      case 'FindMessageEvent':
        this.wanted = { id: event.messageId, tab: event.tab };
        this.select(event.tab);
        return this.findWanted();
      case 'OlderWantedEvent':
        return this.showOlder(event.tab);
      case 'TryAgainEvent':
        for (const tab of ['chat', 'updates'] as const)
          if (this.state[tab].hasFailed) this.follow(tab, this.followed.get(tab)!.count);
        return;
    }
  }

  protected override onError(error: unknown, event: ChatEvent<Message>): void {
    super.onError(error, event);
    const isGone = error instanceof BackendError && error.code === 'not-found';
    showToast(isGone ? 'This message is no longer there.' : 'That could not be saved. Please try again.');
  }

  /** Subscribes to the newest `count` messages. Keeps the previous subscription until the longer list has arrived. */
  private follow(tab: ChatTab, count: number): void {
    const before = this.followed.get(tab);
    const list = this.options.conversation.messages(tab, count).subscribe({
      next: (items) => {
        before?.release();
        this.receive(tab, items, items.length < count);
      },
      error: (error) => {
        console.error('The chat cannot be followed', error);
        this.emit({ ...this.state, [tab]: { ...this.state[tab], hasFailed: true } });
        this.resources.after(retryTime, () => this.add({ type: 'TryAgainEvent' }));
      },
    });
    this.followed.set(tab, { count, release: this.resources.add(list) });
  }

  private receive(tab: ChatTab, items: readonly ChatItem<Message>[], isWhole: boolean): void {
    this.emit({ ...this.state, [tab]: { items, isWhole, hasFailed: false } });
    const newest = this.newestStored(tab);
    // Plays no sound for old messages, which can become the newest one when another message is deleted.
    if (newest && newest.message.time.compare(this.lastHeard) > 0) {
      this.lastHeard = newest.message.time;
      if (this.isSeen(tab) && !this.sent.has(newest.id)) playSound('audio/chat_notification.mp3');
    }
    if (this.isSeen(tab)) this.markRead();
    this.findWanted();
  }

  /**
   * Skips messages that are still being sent. They have no final time yet, and an unread message may be stored before
   * them.
   */
  private newestStored(tab: ChatTab): ChatItem<Message> | undefined {
    for (const item of this.state[tab].items ?? []) {
      if (!this.options.conversation.arrival(item.id)) return item;
      this.sent.add(item.id);
    }
    return undefined;
  }

  private isSeen = (tab: ChatTab) => this.inSight && tab === this.state.tab;

  private markRead(): void {
    const { tab } = this.state;
    const newest = this.newestStored(tab);
    if (!newest || !this.inSight) return;
    this.options.conversation
      .markRead(tab, newest)
      .catch((error) => console.error('A read mark could not be saved', error));
  }

  private select(tab: ChatTab): void {
    if (tab === this.state.tab) return;
    this.emit({ ...this.state, tab });
    this.markRead();
  }

  private async send(text: string): Promise<void> {
    if (!text || !this.options.isOpen()) return;
    const { conversation, newText, onSent } = this.options;
    const { stored } = conversation.post(newText(text, this.state.replyTo?.id));
    this.emit({ ...this.state, replyTo: undefined });
    onSent?.();
    try {
      await stored;
    } catch (error) {
      console.error('A message was refused', error);
      showToast('Your message could not be sent.');
      this.emit({ ...this.state, returned: { text } });
    }
  }

  private react(messageId: string, reaction: string): Promise<void> {
    const { conversation, playerId } = this.options;
    const isTakenBack = this.find(messageId)?.message.reactions?.[playerId] === reaction;
    return conversation.react(messageId, isTakenBack ? undefined : reaction);
  }

  private async like(messageId: string): Promise<void> {
    const { conversation, playerId, likesOf, newLike } = this.options;
    const item = this.find(messageId);
    if (!item || this.liking.has(messageId)) return;
    const own = likesOf(item.message)?.[playerId];
    if (own) return conversation.unlike(messageId, own);
    const announce = async () => {
      this.liking.add(messageId);
      const current = this.find(messageId) ?? item;
      const announcement = await newLike(current).finally(() => this.liking.delete(messageId));
      await conversation.like(messageId, announcement);
    };
    // It may name others who like the drawing. The backend refuses it if one of them takes that back meanwhile.
    await announce().catch(announce);
  }

  private showOlder(tab: ChatTab): void {
    const { items, isWhole } = this.state[tab];
    const { count } = this.followed.get(tab)!;
    // Only when the previous step has been loaded.
    if (items && !isWhole && items.length >= count) this.follow(tab, count * 2);
  }

  /** Loads older messages until the wanted one is found or all are loaded. */
  private findWanted(): void {
    if (!this.wanted) return;
    const { id, tab } = this.wanted;
    const { items, isWhole } = this.state[tab];
    if (!items) return;
    if (items.some((item) => item.id === id)) {
      this.wanted = undefined;
      this.emit({ ...this.state, target: { id } });
    } else if (isWhole) {
      this.wanted = undefined;
      showToast('This message is no longer there.');
    } else this.showOlder(tab);
  }
}
