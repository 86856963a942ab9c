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

/** What a message says beside its kind and what every message has. */
type Details<Message, Common extends string> = Omit<Message, Common | 'type' | 'time'>;

/** A line in the group's chat. Answers its id. */
export function tellGroup<Kind extends GroupChatKind>(
  documents: OpenCommit,
  groupId: string,
  type: Kind,
  details: Details<GroupChatMessageOf<Kind>, 'reactions'>,
): string {
  const id = documents.newId();
  const message = { ...details, type, time: documents.now } as unknown as GroupChatMessage;
  documents.set(['groups', groupId, 'group_chat', id], groupChatMessageToJson(message));
  return id;
}

/** A message for one player, who finds it at the next look into the game. */
export function leaveInInbox<Kind extends InboxKind>(
  documents: OpenCommit,
  playerId: string,
  type: Kind,
  details: Details<InboxMessageOf<Kind>, 'id' | 'playerId'>,
): void {
  const id = documents.newId();
  const message = { ...details, id, type, playerId, time: documents.now, isComplete: true };
  documents.set(['inbox', id], inboxMessageToJson(message as unknown as InboxMessage));
}
