import { useMemo } from 'react';
import { EMPTY } from 'rxjs';
import { UnreadBadge } from '../../chat/UnreadBadge';
import type { GameModel } from '../../data/games/GameModel';
import { ChatService } from '../../registry/contracts/ChatService';
import { service } from '../../registry/services';
import { openGameChat } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { picture } from '../../ui/pictures/picture';
import styles from './GameChatButton.module.css';

/** Opens the game's chat. */
export function GameChatButton({ game }: { readonly game: GameModel }) {
  return (
    <SoundButton className={styles.chat} onTap={() => openGameChat(game)}>
      <img src={picture('groups/group_chat_icn')} alt="Chat" />
      <GameUnreadBadge game={game} />
    </SoundButton>
  );
}

/** Number of unread messages. Hidden if the player has muted the chat. */
export function GameUnreadBadge({ game }: { readonly game: GameModel }) {
  const chats = service(ChatService);
  const id = useBloc(game, ({ storage }) => (storage === 'store' && game.isGameChatAllowed ? game.id : ''));
  const counts = useMemo(() => (id ? chats.chatLogUnreadStream(id) : EMPTY), [chats, id]);
  return <UnreadBadge counts={counts} />;
}
