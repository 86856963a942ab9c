import { Subject } from 'rxjs';
import { expect, test } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import type { InboxMessage } from '../../records/groups/InboxMessage';
import { InboxAnnouncer } from './InboxAnnouncer';

const day = 24 * 3_600_000;
let count = 0;
const message = (type: string, details: object, daysAgo = 0) =>
  ({
    id: `${type}${count++}`,
    type,
    playerId: 'me',
    groupId: 'owls',
    groupName: 'Owls',
    time: Timestamp.fromMillis(Date.now() - daysAgo * day),
    isComplete: true,
    ...details,
  }) as unknown as InboxMessage;

test('messages are announced once, and those that a group’s home shows stay in the inbox', () => {
  const messages = new Subject<readonly InboxMessage[]>();
  const told: string[] = [];
  const thrown: string[] = [];
  const announcer = new InboxAnnouncer({
    inbox: {
      messages,
      deleteInboxItems: async (ids) => {
        thrown.push(...ids);
        return true;
      },
    },
    announce: ({ kind }) => told.push(kind),
  });
  const invitation = message('groupInvite', { invitedBy: 'ada' });
  const waiting = [
    message('streakBreak', { slotId: 's', currentStreak: 3 }),
    message('lbPoints', { points: 5 }),
  ];
  const old = message('lbPoints', { points: 5 }, 7);
  messages.next([invitation, ...waiting, old]);
  expect(told).toEqual([]);
  expect(thrown).toEqual([old.id, invitation.id]);

  const second = message('groupInvite', { invitedBy: 'bob' });
  const race = (rankedPlayers: number) => message('weeklyRacePosition', { rankedPlayers, rankUp: true }, 1);
  messages.next([invitation, second, ...waiting, race(5), race(6)]);
  messages.next([second, ...waiting]);
  expect(told).toEqual(['weeklyRacePosition', 'groupInviteFriend']);

  const leave = announcer.openHome('owls');
  messages.next([...waiting, message('groupDeleted', {})]);
  leave();
  const endGuess = announcer.playIn('owls', 's');
  messages.next([...waiting, message('streakBreak', { slotId: 'other', currentStreak: 3 })]);
  expect(told.slice(2)).toEqual(['groupStreakBreak']);
  endGuess();
  // Artists may still look at "You sent a drawing" when nobody has solved it.
  announcer.playIn('owls');
  messages.next([...waiting, message('streakBreak', { slotId: 's', currentStreak: 3 })]);
  expect(told.slice(3)).toEqual(['groupStreakBreak']);
  expect(thrown).toContain(waiting[0]!.id);
  expect(thrown).not.toContain(waiting[1]!.id);
  announcer.close();
});
