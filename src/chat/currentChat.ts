import { createContext, useContext } from 'react';
import type { AnyMessage } from '../registry/contracts/Conversation';
import type { ChatBloc } from './ChatBloc';

/** What the pieces of an open chat need of it; they serve games and groups alike. */
export interface CurrentChat {
  readonly chat: ChatBloc<AnyMessage>;
  /** The colour of everything that a player says. */
  readonly colorOf: (playerId: string) => string;
}

export const CurrentChatContext = createContext<CurrentChat | undefined>(undefined);

export function useChat(): CurrentChat {
  const chat = useContext(CurrentChatContext);
  if (!chat) throw new Error('There is no chat around this view');
  return chat;
}
