import type { Subject } from 'rxjs';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** What banners tell, with what each needs to know beside its subject: a game, a player or a group. */
interface NotificationFacts {
  drawingReceived: unknown;
  inviteFriend: unknown;
  groupDrawingReceived: { readonly drawer: PlayerRecord; readonly slot: GroupSlot };
  groupDrawingGuessed: { readonly guesser: PlayerRecord; readonly points: number };
  groupInviteFriend: { readonly inviterId: string; readonly fromLink: boolean };
  groupStreakBreak: unknown;
  groupDeleted: { readonly groupName: string };
  playerKicked: { readonly groupName: string };
  questCompleted: { readonly groupName: string };
  weeklyRacePosition: {
    readonly onGroupHome: boolean;
    readonly rankUp: boolean;
    readonly opponentId?: string;
  };
}
export type InGameNotificationType = keyof NotificationFacts;

export type NotificationOf<Kind extends InGameNotificationType> = {
  readonly kind: Kind;
  readonly subjectId: string;
} & NotificationFacts[Kind];
export type InAppNotification = {
  [Kind in InGameNotificationType]: NotificationOf<Kind>;
}[InGameNotificationType];

/** Banners at the top of any page. Who raises one never learns whether it was shown. */
export interface InAppNotificationService {
  /** Add to it what has just happened. */
  readonly bannerEvents: Subject<InAppNotification>;
  /** Before the player is home nothing is shown. */
  enableBanners(): void;
  /** Holds banners back from now on, and forgets those held before. */
  clearPendingBanners(): void;
  /** Shows the newest that was held back, and holds back no more. */
  showPendingBanner(): void;
  dismissBanner(): void;
}
export const InAppNotificationService = serviceKey<InAppNotificationService>('InAppNotificationService');
