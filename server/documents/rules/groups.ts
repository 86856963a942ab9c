import type { DocumentPath } from '../../../src/backend/Documents';
import { isId } from '../../../src/backend/shared/ids';
import { isStoredMap } from '../../../src/backend/shared/values';
import type { StoredOf } from '../../../src/records/collections';
import { documentPath } from '../../../src/records/documentPath';
import { type GroupChatMessage, readGroupChatMessage } from '../../../src/records/groups/GroupChatMessage';
import { anyId, type CollectionRules, type ReadDocument, type WriteRequest } from '../AccessRules';
import { mayWriteGuesses, mayWriteSlot } from './canvases';
import { maySpeak, takesLikeBack } from './chats';
import { mayCollectQuest, mayCollectRace } from './collecting';
import { changesOnly, closed, isListed, leavesOwnMarks, ownOnly, published, type TopicRules } from './common';
import { mayWriteBlockEntry, mayWriteGroup, mayWriteInvite, mayWriteMember } from './membership';
import { readable } from './readable';

/** True if the player is a member of the group that the path belongs to. */
function isMember(playerId: string, path: DocumentPath, get: ReadDocument): boolean {
  return isListed(get(documentPath('groups', path[1]!))?.memberIds, playerId);
}

/** Read only by the group's members, written only by the backend. */
const forMembers: CollectionRules = {
  read: ({ path, playerId, get }) => isMember(playerId, path, get),
  write: closed.write,
};

/** Anyone with the link may see a group. Queries only find the player's own groups and invitations. */
const mayReadGroup: CollectionRules['read'] = ({ id, playerId, data }) =>
  id !== anyId || isListed(data?.memberIds, playerId) || isListed(data?.invitedIds, playerId);

/** Members may post texts and likes of drawings. All other messages come from the backend. */
function isOwnWord(message: GroupChatMessage, { playerId, path, getBefore }: WriteRequest): boolean {
  if (message.type === 'text') return message.senderId === playerId;
  if (message.type !== 'groupDrawingLiked' || !isId(message.replyToMessageId)) return false;
  // The message may only name players who have liked the drawing.
  const likes = getBefore(documentPath('groups/group_chat', path[1]!, message.replyToMessageId))?.likeChats;
  return (
    message.senderId === playerId &&
    message.players.every((liker) => isStoredMap(likes) && Object.hasOwn(likes, liker))
  );
}

/** As in the chats of games: messages can't be changed, and players may add only their own reactions and likes. */
function mayWriteGroupMessage(request: WriteRequest<StoredOf<'groups/group_chat'>>): boolean {
  const { playerId, path, getBefore, before, after } = request;
  if (!isMember(playerId, path, getBefore) || !maySpeak(request)) return false;
  if (!after) return before?.senderId === playerId && takesLikeBack(request, 'replyToMessageId', 'likeChats');
  if (!leavesOwnMarks(request, 'reactions', 'likeChats')) return false;
  if (before) return changesOnly(request, 'reactions', 'likeChats');
  const message = readable(() => readGroupChatMessage(after));
  return message !== undefined && isOwnWord(message, request);
}

const forItsPlayer: CollectionRules = { read: ownOnly.read, write: closed.write };

/**
 * Members, invitations and canvases are readable by all players, since invited players and those who look for a group
 * see them before they join.
 */
export const groupRules = {
  groups: { read: mayReadGroup, write: mayWriteGroup },
  'groups/members': { read: published.read, write: mayWriteMember },
  'groups/invites': { read: published.read, write: mayWriteInvite },
  'groups/blocklist': { read: published.read, write: mayWriteBlockEntry },
  group_search: closed,
  announced_invites: closed,
  'groups/slots': { read: published.read, write: mayWriteSlot },
  'groups/slots/guess_data': { read: published.read, write: mayWriteGuesses },
  'groups/quest': { read: published.read, write: mayCollectQuest },
  'groups/weeklyRace': { read: published.read, write: mayCollectRace },
  'groups/group_chat': { read: forMembers.read, write: mayWriteGroupMessage },
  'groups/chat_logs': {
    read: forItsPlayer.read,
    write: ({ id, path, playerId, getBefore }) => id === playerId && isMember(playerId, path, getBefore),
  },
  'groups/weeklyRace/rewards': forItsPlayer,
} satisfies TopicRules;
