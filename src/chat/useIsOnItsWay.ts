import { useEffect, useState } from 'react';
import { useChat } from './currentChat';

/** True until the player's own message has reached the others. */
export function useIsOnItsWay(messageId: string, isOwn: boolean): boolean {
  const { conversation } = useChat().chat.options;
  const [isOnItsWay, setOnItsWay] = useState(() => isOwn && conversation.arrival(messageId) !== undefined);
  useEffect(() => {
    let isHere = true;
    const arrival = isOwn ? conversation.arrival(messageId) : undefined;
    setOnItsWay(arrival !== undefined);
    arrival?.then(() => isHere && setOnItsWay(false));
    return () => {
      isHere = false;
    };
  }, [conversation, messageId, isOwn]);
  return isOnItsWay;
}
