import { Timestamp } from '../../backend/Timestamp';
import { ChatBloc } from '../../chat/ChatBloc';
import { type Group, isGroupChatOpenFor } from '../../records/groups/Group';
import type { GroupChatMessage } from '../../records/groups/GroupChatMessage';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GroupChatService } from '../../registry/contracts/GroupChatService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { groupProperties } from '../../services/groups/groupProperties';
import { censorText } from '../../services/profanity';
import { groupMessages } from './groupMessages';

const likesOf = (message: GroupChatMessage) => ('likeChats' in message ? message.likeChats : undefined);

/** `current` returns the group's current state, which changes while the chat is open. */
export function createGroupChat(groupId: string, current: () => Group): ChatBloc<GroupChatMessage> {
  const { playerId } = service(OwnPlayer);
  const own = () => ({ senderId: playerId, time: Timestamp.now() });
  return new ChatBloc<GroupChatMessage>({
    id: groupId,
    playerId,
    conversation: service(GroupChatService).conversation(groupId),
    kinds: groupMessages,
    likesOf,
    newText: (text, replyToMessageId) => ({
      ...own(),
      type: 'text',
      text: censorText(text),
      replyToMessageId,
    }),
    newLike: async ({ id, message }) => ({
      ...own(),
      type: 'groupDrawingLiked',
      players: Object.keys(likesOf(message) ?? {}),
      replyToMessageId: id,
    }),
    beginning: (oldest) => {
      const { name, createdAt } = current();
      const isTold = oldest?.type === 'groupCreated';
      return isTold ? undefined : { type: 'groupCreated', name, time: createdAt, reactions: undefined };
    },
    isOpen: () => isGroupChatOpenFor(current(), playerId),
    onSent: () =>
      service(AppAnalytics).logEvent(TrackingEvent.chatSend, {
        ...groupProperties(current()),
        msg_type: 'text',
      }),
  });
}
