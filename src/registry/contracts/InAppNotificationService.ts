import type { Subject } from 'rxjs';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** Kinds of banners, with the data that each needs beside its subject: a game, a player or a group. */
interface NotificationFacts {
  drawingReceived: unknown;
  inviteFriend: unknown;
  groupDrawingReceived: { readonly drawer: PlayerRecord; readonly slot: GroupSlot };
  groupDrawingGuessed: { readonly guesser: PlayerRecord; readonly points: number };
  groupInviteFriend: { readonly inviterId: string };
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

/** Shows banners at the top of any page. Senders don't learn whether a banner was shown. */
export interface InAppNotificationService {
  /** Send an event here to show its banner. */
  readonly bannerEvents: Subject<InAppNotification>;
  /** Called when the player arrives at home. No banner shows before that. */
  enableBanners(): void;
  /** Holds back all following banners, and drops those held back before. */
  clearPendingBanners(): void;
  /** Shows the newest banner that was held back, and stops holding back. */
  showPendingBanner(): void;
  dismissBanner(): void;
}
export const InAppNotificationService = serviceKey<InAppNotificationService>('InAppNotificationService');
