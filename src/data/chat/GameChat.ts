import type { Documents } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import type { ChatMessage } from '../../records/ChatMessage';
import type { ChatService } from '../../registry/contracts/ChatService';
import { openCollection } from '../openCollection';

/** Posts to the chats of the player's games. */
export class GameChat implements ChatService {
  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
  ) {}

  async addChatMessage(gameId: string, message: ChatMessage): Promise<void> {
    try {
      await openCollection(this.documents, 'games_v1/chat', gameId).add(message);
    } catch (error) {
      console.error(`A message could not be added to the chat of game ${gameId}`, error);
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
