import { Timestamp } from '../../backend/Timestamp';
import { ChatBloc } from '../../chat/ChatBloc';
import type { GameModel } from '../../data/games/GameModel';
import type { ChatMessage } from '../../records/ChatMessage';
import { playerDisplayName } from '../../records/PlayerRecord';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { ChatService } from '../../registry/contracts/ChatService';
import { Players } from '../../registry/contracts/Players';
import { service } from '../../registry/services';
import { gameProperties } from '../../services/games/gameProperties';
import { gameLikeText } from './gameChatTexts';
import { gameMessages } from './gameMessages';

const likesOf = (message: ChatMessage) => ('likes' in message ? message.likes : undefined);

/** The chat of a stored game. */
export function createGameChat(game: GameModel): ChatBloc<ChatMessage> {
  const { playerId } = game;
  const own = () => ({ type: 'text' as const, senderId: playerId, time: Timestamp.now() });
  return new ChatBloc({
    id: game.id,
    playerId,
    conversation: service(ChatService).conversation(game.id),
    kinds: gameMessages,
    likesOf,
    newText: (text, replyToId) => ({ ...own(), text, ...(replyToId && { replyToId }) }),
    newLike: async ({ id, message }) => {
      const others = Object.keys(likesOf(message) ?? {}).filter((liker) => liker !== playerId);
      const names = await Promise.all([playerId, ...others].map(nameOf));
      return { ...own(), text: gameLikeText(names), replyToId: id };
    },
    isOpen: () => game.isGameChatAllowed,
    onSent: () =>
      service(AppAnalytics).logEvent(TrackingEvent.chatSend, { ...gameProperties(game), msg_type: 'text' }),
  });
}

const nameOf = async (playerId: string) => playerDisplayName(await service(Players).fetchPlayer(playerId));
