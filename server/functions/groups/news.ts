import { Timestamp } from '../../../src/backend/Timestamp';
import { documentPath } from '../../../src/records/documentPath';
import {
  type GroupChatKind,
  type GroupChatMessage,
  type GroupChatMessageOf,
  groupChatMessageToJson,
} from '../../../src/records/groups/GroupChatMessage';
import {
  type InboxKind,
  type InboxMessage,
  type InboxMessageOf,
  inboxMessageToJson,
} from '../../../src/records/groups/InboxMessage';
import type { OpenCommit } from '../../documents/Commits';
import { isRobot } from '../../robots/robotList';

/** The fields of a message, except those that all messages have. */
type Details<Message, Common extends string> = Omit<Message, Common | 'type' | 'time'>;

/** Posts a message about an event to the group's chat. Returns its id. */
export function postGroupEvent<Kind extends GroupChatKind>(
  documents: OpenCommit,
  groupId: string,
  type: Kind,
  details: Details<GroupChatMessageOf<Kind>, 'reactions'>,
): string {
  const id = documents.newId();
  const message = { ...details, type, time: nextTime(documents, groupId) } as unknown as GroupChatMessage;
  documents.set(documentPath('groups/group_chat', groupId, id), groupChatMessageToJson(message));
  return id;
}

/**
 * Returns the time of the next message. Messages of one transaction are a microsecond apart, so that they stay in
 * order.
 */
function nextTime({ changes, now }: OpenCommit, groupId: string): Timestamp {
  const earlier = [...changes.keys()].filter((path) => path.startsWith(`groups/${groupId}/group_chat/`));
  const nanoseconds = now.nanoseconds + earlier.length * 1000;
  return new Timestamp(now.seconds + Math.floor(nanoseconds / 1e9), nanoseconds % 1e9);
}

/** Sends a message that the player gets when they next open the game. Robots never do, so theirs would pile up. */
export function sendInboxMessage<Kind extends InboxKind>(
  documents: OpenCommit,
  playerId: string,
  type: Kind,
  details: Details<InboxMessageOf<Kind>, 'id' | 'playerId'>,
): void {
  if (isRobot(playerId)) return;
  const id = documents.newId();
  const message = { ...details, id, type, playerId, time: documents.now, isComplete: true };
  documents.set(documentPath('inbox', id), inboxMessageToJson(message as unknown as InboxMessage));
}
