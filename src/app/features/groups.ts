import { GroupChat } from '../../data/chat/GroupChat';
import { GroupsRepository } from '../../data/groups/GroupsRepository';
import { LiveGroupEditor } from '../../data/groups/LiveGroupEditor';
import { LiveGroupFinder } from '../../data/groups/LiveGroupFinder';
import { LiveGroupGallery } from '../../data/groups/LiveGroupGallery';
import { LiveGroupGoals } from '../../data/groups/LiveGroupGoals';
import { LiveGroupPlay } from '../../data/groups/LiveGroupPlay';
import { LiveGroups } from '../../data/groups/LiveGroups';
import { LiveMembership } from '../../data/groups/LiveMembership';
import { logGroupEvent } from '../../data/groups/logGroupEvent';
import { PlayerInbox } from '../../data/inbox/PlayerInbox';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GroupActivity } from '../../registry/contracts/GroupActivity';
import { GroupChatService } from '../../registry/contracts/GroupChatService';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { GroupFinder } from '../../registry/contracts/GroupFinder';
import { GroupGallery } from '../../registry/contracts/GroupGallery';
import { GroupGoals } from '../../registry/contracts/GroupGoals';
import { GroupMembership } from '../../registry/contracts/GroupMembership';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { GroupTurns } from '../../registry/contracts/GroupTurns';
import {
  type InAppNotification,
  InAppNotificationService,
} from '../../registry/contracts/InAppNotificationService';
import { InboxService } from '../../registry/contracts/InboxService';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import { Players } from '../../registry/contracts/Players';
import { StorageService } from '../../registry/contracts/StorageService';
import { SupportService } from '../../registry/contracts/SupportService';
import { CanvasAnnouncer, CanvasAnnouncerKey } from '../../services/groups/CanvasAnnouncer';
import { InboxAnnouncer } from '../../services/groups/InboxAnnouncer';
import { LiveGroupTurns } from '../../services/groups/LiveGroupTurns';
import type { FeatureContext } from './PlayerFeatureLoader';

/** Registers all services of groups: list, canvases, chats and quests. */
export function registerFeature({
  scope,
  playerId,
  backend: { documents, functions },
}: FeatureContext): void {
  const analytics = scope.get(AppAnalytics);
  const player = scope.get(OwnPlayer);
  const inventory = scope.get(InventoryService);
  const inbox = scope.register(InboxService, new PlayerInbox(documents, playerId));
  const { bannerEvents } = scope.get(InAppNotificationService);
  const announce = (news: InAppNotification) => bannerEvents.next(news);
  const activity = scope.register(GroupActivity, new InboxAnnouncer({ inbox, announce }));
  const repository = new GroupsRepository(documents, playerId);
  const players = scope.get(Players);
  const storage = scope.get(StorageService);
  const log = logGroupEvent(analytics);
  const groups = scope.register(GroupsService, new LiveGroups({ repository, player, players, storage }));
  scope.register(GroupMembership, new LiveMembership({ repository, player, groups, log }));
  const support = scope.get(SupportService);
  scope.register(
    GroupEditor,
    new LiveGroupEditor({ repository, player, groups, inventory, storage, support, log }),
  );
  const progression = scope.get(LevelProgressionService);
  scope.register(GroupGoals, new LiveGroupGoals({ playerId, documents, inbox, progression }));
  scope.register(GroupChatService, new GroupChat(documents, playerId));
  const play = scope.register(GroupPlayService, new LiveGroupPlay({ documents, player, inventory }));
  scope.register(GroupTurns, new LiveGroupTurns({ playerId, groups, play }));
  scope.register(GroupGallery, new LiveGroupGallery(documents, play));
  scope.register(
    CanvasAnnouncerKey,
    new CanvasAnnouncer({ playerId, groups, play, players, activity, announce }),
  );
  scope.register(GroupFinder, new LiveGroupFinder({ functions, groups, friends: scope.get(PlayerFriends) }));
}
