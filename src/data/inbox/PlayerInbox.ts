import type { Observable } from 'rxjs';
import type { Documents } from '../../backend/Documents';
import type { InboxMessage } from '../../records/groups/InboxMessage';
import { where } from '../../records/where';
import type { InboxService } from '../../registry/contracts/InboxService';
import { type Collection, openCollection } from '../openCollection';
import { liveQuery, SharedStreams } from '../streams';
import { succeeds } from '../succeeds';
import { writeEach } from '../writeEach';

const addressedTo = (playerId: string) => ({
  where: [where('inbox', 'playerId', '==', playerId)],
});

export class PlayerInbox implements InboxService {
  private readonly inbox: Collection<'inbox'>;
  private readonly streams: SharedStreams<readonly InboxMessage[]>;

  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
  ) {
    this.inbox = openCollection(documents, 'inbox');
    this.streams = new SharedStreams((id) => liveQuery(this.inbox, addressedTo(id)));
  }

  get messages(): Observable<readonly InboxMessage[]> {
    return this.streams.of(this.playerId);
  }

  close(): void {
    this.streams.close();
  }

  deleteInboxItems(ids: readonly string[]): Promise<boolean> {
    const deleted = writeEach(this.documents, ids, (batch, id) => batch.delete(this.inbox.document(id)));
    return succeeds(deleted, 'Messages stay in the inbox');
  }
}
