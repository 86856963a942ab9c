import type { ReactNode } from 'react';
import { ChatView } from '../../chat/ChatView';
import { ClosedChat } from '../../chat/ClosedChat';
import type { GameModel } from '../../data/games/GameModel';
import { turnOutcomeTexts } from '../../data/games/TurnOutcome';
import { useBloc } from '../../state/useBloc';
import { appNavigator } from '../../ui/navigation/Navigator';
import { useHolder } from '../../ui/navigation/pageHooks';
import { createGameChat } from './createGameChat';
import { GameOfChat, opponentColor, ownColor } from './gameMessages';
import { showGameSettingsSheet } from './showGameSettingsSheet';

interface GameChatProps {
  readonly game: GameModel;
  /** Stays visible above the messages. */
  readonly above?: ReactNode;
  /** Shown until the first message. */
  readonly silence?: ReactNode;
}

/** The chat of a game: messages and the game's events. */
export function GameChat(props: GameChatProps) {
  const { game } = props;
  const opponentName = useBloc(game, () => game.opponentName);
  const reason = useBloc(game, () => whyClosed(game));
  const ways = new Map([
    [seeking, () => appNavigator.pop()],
    [muted, () => showGameSettingsSheet(game)],
  ]);
  return (
    <>
      <h1 data-only-heard>Chat with {opponentName}</h1>
      {reason ? <ClosedChat reason={reason} onTap={ways.get(reason)} /> : <OpenGameChat {...props} />}
    </>
  );
}

function OpenGameChat({ game, above, silence }: GameChatProps) {
  const chat = useHolder(() => createGameChat(game));
  return (
    <GameOfChat value={game}>
      <ChatView
        chat={chat}
        colorOf={(playerId) => (playerId === game.playerId ? ownColor : opponentColor)}
        above={above}
        silence={silence}
      />
    </GameOfChat>
  );
}

const muted = 'You have muted chat messages for this game.\nYou can enable it again from game settings';
const seeking = 'Finish drawing to match with someone and chat!\nTap to return to the game';

function whyClosed({ state, closedBecause, opponentId, isGameChatAllowed }: GameModel): string | undefined {
  if (!opponentId) return seeking;
  // First, since a block turns the chat off, too.
  if (closedBecause) return turnOutcomeTexts[closedBecause];
  if (!isGameChatAllowed) return muted;
  return state.storage === 'memory' ? "You can't chat until you send your first drawing" : undefined;
}
