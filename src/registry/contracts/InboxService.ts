import type { Observable } from 'rxjs';
import type { InboxMessage } from '../../records/groups/InboxMessage';
import { serviceKey } from '../Registry';

/** Messages of the backend to the player: rewards, invitations, points, losses. */
export interface InboxService {
  /** Emits all messages, and all again after every change. Subscribers share one request. */
  readonly messages: Observable<readonly InboxMessage[]>;
  /** Deletes all of these messages, or none. Returns whether they were deleted. */
  deleteInboxItems(ids: readonly string[]): Promise<boolean>;
}
export const InboxService = serviceKey<InboxService>('InboxService');
