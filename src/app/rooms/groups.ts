import { PlayerInbox } from '../../data/inbox/PlayerInbox';
import { InboxService } from '../../registry/contracts/InboxService';
import type { RoomContext } from './PlayerRooms';

/** Everything that groups need, from their list to their canvases, chats and quests. */
export function registerRoom({ scope, playerId, backend: { documents } }: RoomContext): void {
  scope.register(InboxService, new PlayerInbox(documents, playerId));
}
