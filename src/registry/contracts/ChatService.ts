import type { ChatMessage } from '../../records/ChatMessage';
import { serviceKey } from '../Registry';

/** The chats beside one-to-one games, which tell their history too. A post that fails is only logged. */
export interface ChatService {
  addChatMessage(gameId: string, message: ChatMessage): Promise<void>;
  /** After a drawing was handed over. */
  sendGameDrawingMessage(gameId: string, drawingKey: string): Promise<void>;
  /** After a guess has ended; `guessed` is false for giving up. */
  sendGameGuessedMessage(gameId: string, drawingKey: string, guessed: boolean): Promise<void>;
}
export const ChatService = serviceKey<ChatService>('ChatService');
