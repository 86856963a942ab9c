import type { Observable } from 'rxjs';
import type { InboxMessage } from '../../records/groups/InboxMessage';
import { serviceKey } from '../Registry';

/** News that the backend has left for the player: rewards, invitations, points, losses. */
export interface InboxService {
  /** All messages, and all again at every change; shared by all who look. */
  readonly messages: Observable<readonly InboxMessage[]>;
  /** Nothing when they can't be read. */
  fetchInbox(): Promise<readonly InboxMessage[]>;
  /** Throws all of them away, or none; returns which. */
  deleteInboxItems(ids: readonly string[]): Promise<boolean>;
}
export const InboxService = serviceKey<InboxService>('InboxService');
