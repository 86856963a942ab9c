import { nowMillis } from '../../backend/clock';
import type { InboxKind, InboxMessage } from '../../records/groups/InboxMessage';
import type { GroupActivity } from '../../registry/contracts/GroupActivity';
import type { InAppNotification } from '../../registry/contracts/InAppNotificationService';
import type { InboxService } from '../../registry/contracts/InboxService';
import { Disposer, type Release } from '../../state/Disposer';
import { week } from '../../state/durations';

/** Milliseconds for which the player sees home without a banner. */
const firstBannerDelay = 7000;
/** With this few players, only those at the group's home are told who has passed whom. */
const smallRacePlayers = 5;

export interface InboxAnnouncerOptions {
  readonly inbox: Pick<InboxService, 'messages' | 'deleteInboxItems'>;
  readonly announce: (news: InAppNotification) => void;
}

/**
 * True for messages that stay in the inbox until the player opens the group's home, which shows them or hands out
 * their reward.
 */
const waitsForHome: Readonly<Record<InboxKind, boolean> & Partial<Record<InboxMessage['type'], boolean>>> = {
  groupInvite: false,
  groupDeleted: false,
  playerKicked: false,
  questCompleted: false,
  weeklyRacePosition: false,
  streakBreak: true,
  lbPoints: true,
  questReward: true,
  weeklyRaceReward: true,
};

type Removal = Extract<
  InboxMessage,
  { readonly isComplete: true; readonly type: 'groupDeleted' | 'playerKicked' }
>;
const isRemoval = (message: InboxMessage): message is Removal =>
  message.isComplete && (message.type === 'groupDeleted' || message.type === 'playerKicked');

/** Shows a banner for each new message in the inbox, once, and then deletes the message. */
export class InboxAnnouncer implements GroupActivity {
  private readonly resources = new Disposer();
  private readonly homes = new Set<string>();
  private readonly quests = new Set<string>();
  private readonly plays = new Set<{
    readonly groupId: string;
    readonly guessedSlotId?: string | undefined;
  }>();
  /** Messages that were handled. They may stay in the inbox until their deletion has reached the backend. */
  private readonly told = new Set<string>();
  private hasBegun = false;

  constructor(private readonly options: InboxAnnouncerOptions) {
    this.resources.add(
      options.inbox.messages.subscribe({
        next: (messages) => this.take(messages),
        error: (error) => console.error('The inbox cannot be followed', error),
      }),
    );
  }

  close(): void {
    this.resources.dispose();
  }

  openHome(groupId: string): Release {
    this.homes.add(groupId);
    return () => void this.homes.delete(groupId);
  }

  openQuest(groupId: string): Release {
    this.quests.add(groupId);
    return () => void this.quests.delete(groupId);
  }

  playIn(groupId: string, guessedSlotId?: string): Release {
    const play = { groupId, guessedSlotId };
    this.plays.add(play);
    return () => void this.plays.delete(play);
  }

  isOpen(groupId: string): boolean {
    return this.homes.has(groupId) || this.playsIn(groupId).length > 0;
  }

  private readonly playsIn = (id: string) => [...this.plays].filter(({ groupId }) => groupId === id);

  private take(messages: readonly InboxMessage[]): void {
    // Of several banners at once only the last stays, so the latest news goes last.
    const fresh = messages
      .filter(({ id }) => !this.told.has(id))
      .sort((one, other) => one.time.compare(other.time));
    const isOver = this.hasBegun ? (message: InboxMessage) => this.tell(message) : this.begin(fresh);
    const over = fresh.filter((message) => isOld(message) || isOver(message)).map(({ id }) => id);
    this.hasBegun = true;
    if (over.length === 0) return;
    for (const id of over) this.told.add(id);
    void this.options.inbox.deleteInboxItems(over);
  }

  /** Of everything that happened while the player was away, only the last removal from a group is announced. */
  private begin(messages: readonly InboxMessage[]): (message: InboxMessage) => boolean {
    const last = messages.findLast((message) => isRemoval(message) && !isOld(message));
    if (last) this.resources.after(firstBannerDelay, () => this.tell(last));
    return ({ type }) => !waitsForHome[type];
  }

  /** Returns true if the message can be deleted. */
  private tell(message: InboxMessage): boolean {
    if (!message.isComplete) return message.type !== 'unknown';
    const { announce } = this.options;
    const subjectId = message.groupId;
    const isHomeOpen = this.homes.has(subjectId);
    switch (message.type) {
      case 'groupInvite':
        announce({ kind: 'groupInviteFriend', subjectId, inviterId: message.invitedBy });
        return true;
      case 'groupDeleted':
      case 'playerKicked':
        if (!isHomeOpen) announce({ kind: message.type, subjectId, groupName: message.groupName });
        return true;
      case 'streakBreak': {
        // Players who are playing in the group don't open its home soon, so a banner tells them.
        const plays = this.playsIn(subjectId);
        if (plays.length === 0) return false;
        if (!plays.some(({ guessedSlotId }) => guessedSlotId === message.slotId)) {
          announce({ kind: 'groupStreakBreak', subjectId });
        }
        return true;
      }
      case 'questCompleted':
        if (!this.quests.has(subjectId)) {
          announce({ kind: 'questCompleted', subjectId, groupName: message.groupName });
        }
        return true;
      case 'weeklyRacePosition': {
        const { rankUp, opponentId, rankedPlayers } = message;
        if (isHomeOpen || rankedPlayers > smallRacePlayers) {
          const rival = opponentId === undefined ? {} : { opponentId };
          announce({ kind: 'weeklyRacePosition', subjectId, onGroupHome: isHomeOpen, rankUp, ...rival });
        }
        return true;
      }
      case 'lbPoints':
      case 'questReward':
      case 'weeklyRaceReward':
        return false;
    }
  }
}

const isOld = ({ time }: InboxMessage): boolean => nowMillis() - time.toMillis() >= week;
