import { createContext, useContext } from 'react';
import { ActivityCard } from '../../chat/ActivityCard';
import { Bubble } from '../../chat/Bubble';
import { CardButton } from '../../chat/CardButton';
import type { MessageKinds } from '../../chat/MessageKind';
import { textHeight } from '../../chat/textHeight';
import { useNamesInText } from '../../chat/useNames';
import type { GameModel } from '../../data/games/GameModel';
import { drawingToGuess } from '../../data/games/turnRules';
import type { ChatMessage, DrawingChatMessage, GuessedChatMessage } from '../../records/ChatMessage';
import type { ChatItem } from '../../registry/contracts/Conversation';
import { showDrawing } from '../../sharing/showDrawing';
import { useBloc } from '../../state/useBloc';
import { DrawingThumb } from '../../ui/pictures/DrawingThumb';
import { likesText } from './gameChatTexts';
import { openGuess } from './openGuess';

export const ownColor = '#34AAFF';
export const opponentColor = '#D657F9';

/** The game that the chat belongs to. */
export const GameOfChat = createContext<GameModel | undefined>(undefined);

const cardHeight = 202;
type AboutDrawing = DrawingChatMessage | GuessedChatMessage;

/** The kinds of messages in a game's chat. */
export const gameMessages: MessageKinds<ChatMessage> = {
  text: {
    tab: 'chat',
    height: ({ text, replyToId }) => textHeight(text, replyToId !== undefined),
    quote: ({ senderId, text }) => ({ senderId, text }),
    View: ({ item }) => (
      <Bubble item={item} senderId={item.message.senderId} replyToId={item.message.replyToId} canReply>
        <p data-written>{item.message.text}</p>
      </Bubble>
    ),
  },
  drawing: {
    tab: 'updates',
    height: () => cardHeight,
    quote: ({ senderId, drawingKey }) => ({ senderId, drawingKey, text: 'Drawing', isSecret: true }),
    View: ({ item }) => {
      const { senderId, drawingKey } = item.message;
      const game = useContext(GameOfChat)!;
      const name = useNamesInText([senderId])(senderId);
      const isWaiting = useBloc(game, () => isToBeGuessed(game, item.message));
      return (
        <DrawingNews item={item} isSecret={isWaiting} text={`${name} sent a drawing!`}>
          {isWaiting && <CardButton label="GUESS" onTap={() => openGuess(game, drawingKey)} />}
        </DrawingNews>
      );
    },
  },
  guessed: {
    tab: 'updates',
    height: () => cardHeight,
    quote: ({ senderId, drawingKey }) => ({ senderId, drawingKey, text: 'Drawing' }),
    View: ({ item }) => {
      const { senderId, guessed } = item.message;
      const { playerId, opponentId } = useContext(GameOfChat)!;
      const nameOf = useNamesInText([playerId, opponentId]);
      const whose = senderId === playerId ? `${nameOf(opponentId)}'s` : 'your';
      const what = guessed ? 'guessed' : "couldn't guess";
      return <DrawingNews item={item} text={`${nameOf(senderId)} ${what} ${whose} drawing!`} />;
    },
  },
};

/** True if the player's next turn is to guess this drawing. */
function isToBeGuessed({ game, playerId, opponentId }: GameModel, message: DrawingChatMessage): boolean {
  return (
    message.senderId !== playerId &&
    game?.status === 'active' &&
    game.canvasData[opponentId]?.state === 'guess' &&
    drawingToGuess(game, playerId) === message.drawingKey
  );
}

interface DrawingNewsProps {
  readonly item: ChatItem<AboutDrawing>;
  readonly text: string;
  readonly isSecret?: boolean;
  readonly children?: React.ReactNode;
}

function DrawingNews({ item, text, isSecret = false, children }: DrawingNewsProps) {
  const { drawingKey, senderId, likes } = item.message;
  const { playerId, opponentId } = useContext(GameOfChat)!;
  const nameOf = useNamesInText([senderId, opponentId]);
  return (
    <ActivityCard
      item={item}
      name={nameOf(senderId)}
      color={opponentColor}
      media={<DrawingThumb drawingKey={drawingKey} isSecret={isSecret} />}
      onMediaTap={isSecret ? undefined : () => showDrawing(drawingKey)}
      likeText={likesText(likes, playerId, nameOf(opponentId))}
    >
      {text}
      {children}
    </ActivityCard>
  );
}
