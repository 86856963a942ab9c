import type { Observable } from 'rxjs';
import type { ChatMessage } from '../../records/ChatMessage';
import { serviceKey } from '../Registry';
import type { Conversation } from './Conversation';

/** The chats beside one-to-one games, which tell their history too. */
export interface ChatService {
  conversation(gameId: string): Conversation<ChatMessage>;
  /** How many texts of the opponent wait to be read, for badges in sight. */
  chatLogUnreadStream(gameId: string): Observable<number>;
  /** A post that fails is only logged. */
  addChatMessage(gameId: string, message: ChatMessage): Promise<void>;
  /** After a drawing was handed over. */
  sendGameDrawingMessage(gameId: string, drawingKey: string): Promise<void>;
  /** After a guess has ended; `guessed` is false for giving up. */
  sendGameGuessedMessage(gameId: string, drawingKey: string, guessed: boolean): Promise<void>;
}
export const ChatService = serviceKey<ChatService>('ChatService');
