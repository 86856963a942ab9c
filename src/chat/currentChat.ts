import { createContext, useContext } from 'react';
import type { AnyMessage } from '../registry/contracts/Conversation';
import type { ChatBloc } from './ChatBloc';

/** Context for the components of an open chat, which serve games and groups alike. */
export interface CurrentChat {
  readonly chat: ChatBloc<AnyMessage>;
  /** Returns the colour for a player's messages. */
  readonly colorOf: (playerId: string) => string;
}

export const CurrentChatContext = createContext<CurrentChat | undefined>(undefined);

export function useChat(): CurrentChat {
  const chat = useContext(CurrentChatContext);
  if (!chat) throw new Error('There is no chat around this view');
  return chat;
}
