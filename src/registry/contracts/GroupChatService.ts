import type { Observable } from 'rxjs';
import type { GroupChatMessage } from '../../records/groups/GroupChatMessage';
import { serviceKey } from '../Registry';
import type { Conversation } from './Conversation';

/** The chats of the player's groups, from the day on which the player joined. */
export interface GroupChatService {
  conversation(groupId: string): Conversation<GroupChatMessage>;
  /** How many texts of others wait to be read, for badges in sight. Members only. */
  groupUnreadStream(groupId: string): Observable<number>;
}
export const GroupChatService = serviceKey<GroupChatService>('GroupChatService');
