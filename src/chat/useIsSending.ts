import { useEffect, useState } from 'react';
import { useChat } from './currentChat';

/** Returns true until the player's own message is stored. */
export function useIsSending(messageId: string, isOwn: boolean): boolean {
  const { conversation } = useChat().chat.options;
  const [isOnItsWay, setOnItsWay] = useState(() => isOwn && conversation.arrival(messageId) !== undefined);
  useEffect(() => {
    if (!isOnItsWay) return;
    let isHere = true;
    const arrival = conversation.arrival(messageId) ?? Promise.resolve();
    void arrival.then(() => isHere && setOnItsWay(false));
    return () => {
      isHere = false;
    };
  }, [conversation, messageId, isOnItsWay]);
  return isOnItsWay;
}
