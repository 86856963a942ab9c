import { BackendError } from '../../backend/BackendError';
import { type Documents, serverTime } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { type Box, type ChatLogRecord, openBox } from '../../device/boxes';
import { type ChatMessage, chatMessageToJson, type GameChatKind } from '../../records/ChatMessage';
import type { StoredOf } from '../../records/collections';
import { chatMessageTypes } from '../../records/enumerations';
import { where } from '../../records/where';
import type { ChatService } from '../../registry/contracts/ChatService';
import type { ChatTab } from '../../registry/contracts/Conversation';
import { delayMilliseconds } from '../../state/waits';
import { openCollection } from '../openCollection';
import { Conversations } from './Conversations';
import { ReadMarks } from './ReadMarks';

const tabOf: Readonly<Record<GameChatKind, ChatTab>> = {
  text: 'chat',
  drawing: 'updates',
  guessed: 'updates',
};
const typesOf = (tab: ChatTab) => {
  const kinds = (Object.keys(tabOf) as GameChatKind[]).filter((kind) => tabOf[kind] === tab);
  const codes = kinds.map((kind) => chatMessageTypes[kind]);
  return where('games_v1/chat', 'm_type', 'in', codes);
};
const tabs = { chat: [typesOf('chat')], updates: [typesOf('updates')] };
/**
 * Milliseconds before each retry after an error in the backend. These messages are written by the game, so no player
 * would send them again.
 */
const pauses = [1000, 5000, 20_000, 0];

export class GameChat implements ChatService {
  private readonly conversations: Conversations<ChatMessage, StoredOf<'games_v1/chat'>>;

  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
    box: Pick<Box<ChatLogRecord>, 'watch' | 'put'> = openBox('chat_log'),
  ) {
    this.conversations = new Conversations({
      documents,
      playerId,
      marks: new ReadMarks({ documents, playerId, logs: 'games_v1/chat_logs', box }),
      open: (gameId) => openCollection(documents, 'games_v1/chat', gameId),
      write: (message) => ({ ...chatMessageToJson(message), m_time: serverTime() }),
      setReaction: (reaction) => ({ reactions: { [playerId]: reaction } }),
      setLike: (announcementId) => ({ m_likes: { [playerId]: announcementId } }),
      timeField: ['m_time'],
      shown: tabs,
      counted: tabs,
      isOwn: ({ senderId }) => senderId === playerId,
    });
  }

  close(): void {
    this.conversations.close();
  }

  conversation(gameId: string) {
    return this.conversations.of(gameId);
  }

  chatLogUnreadStream(gameId: string) {
    return this.conversations.unread(gameId, 'chat');
  }

  async addChatMessage(gameId: string, message: ChatMessage): Promise<void> {
    const id = this.documents.newId();
    for (const pause of pauses) {
      try {
        return await this.conversation(gameId).post(message, id).stored;
      } catch (error) {
        console.error(`A message could not be added to the chat of game ${gameId}`, error);
        if (!(error instanceof BackendError && error.code === 'internal')) return;
        await delayMilliseconds(pause);
      }
    }
  }

  sendGameDrawingMessage(gameId: string, drawingKey: string): Promise<void> {
    return this.addChatMessage(gameId, { ...this.newMessage(), type: 'drawing', drawingKey });
  }

  sendGameGuessedMessage(gameId: string, drawingKey: string, guessed: boolean): Promise<void> {
    return this.addChatMessage(gameId, { ...this.newMessage(), type: 'guessed', drawingKey, guessed });
  }

  private newMessage() {
    return { senderId: this.playerId, time: Timestamp.now() };
  }
}
