import type { Observable } from 'rxjs';
import type { ChatMessage } from '../../records/ChatMessage';
import { serviceKey } from '../Registry';
import type { Conversation } from './Conversation';

/** The chats of games between two players. They also list what happened in the game. */
export interface ChatService {
  conversation(gameId: string): Conversation<ChatMessage>;
  /** Emits the number of the opponent's unread texts, for badges. */
  chatLogUnreadStream(gameId: string): Observable<number>;
  /** Posts a message. A failure is only logged. */
  addChatMessage(gameId: string, message: ChatMessage): Promise<void>;
  /** Called after a drawing was sent to the opponent. */
  sendGameDrawingMessage(gameId: string, drawingKey: string): Promise<void>;
  /** Called after a guess has ended. `guessed` is false if the player gave up. */
  sendGameGuessedMessage(gameId: string, drawingKey: string, guessed: boolean): Promise<void>;
}
export const ChatService = serviceKey<ChatService>('ChatService');
