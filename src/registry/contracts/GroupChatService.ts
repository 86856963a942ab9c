import type { Observable } from 'rxjs';
import type { GroupChatMessage } from '../../records/groups/GroupChatMessage';
import { serviceKey } from '../Registry';
import type { Conversation } from './Conversation';

/** The chats of the player's groups, with messages since the day on which the player joined. */
export interface GroupChatService {
  conversation(groupId: string): Conversation<GroupChatMessage>;
  /** Emits the number of others' unread texts, for badges, until the player leaves the group. Works only for members. */
  groupUnreadStream(groupId: string): Observable<number>;
}
export const GroupChatService = serviceKey<GroupChatService>('GroupChatService');
