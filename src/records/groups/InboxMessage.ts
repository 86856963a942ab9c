import type { StoredMap, WriteMap } from '../../backend/Documents';
import { inboxTypes, streakBreakReasons } from '../enumerations';
import { boolean, integer, nullable, oneOf, type RecordOf, shape, text, time, timeOfWrite } from '../shape';

const aboutGroup = { groupId: text, groupName: text };

/** Further fields of each kind of message. */
const inboxKinds = {
  questReward: shape({
    ...aboutGroup,
    questId: text,
    nextQuestId: nullable(text),
    expiryTime: time,
    tier: text,
  }),
  weeklyRaceReward: shape({ ...aboutGroup, raceId: text, nextRaceId: nullable(text), expiryTime: time }),
  groupInvite: shape({ groupId: text, invitedBy: text }),
  groupDeleted: shape(aboutGroup),
  playerKicked: shape(aboutGroup),
  streakBreak: shape({
    reason: oneOf(streakBreakReasons),
    groupId: text,
    slotId: text,
    drawingId: text,
    /** The streak that was lost. */
    currentStreak: integer,
  }),
  lbPoints: shape({ groupId: text, guesserId: text, raceId: nullable(text), points: integer }),
  questCompleted: shape(aboutGroup),
  weeklyRacePosition: shape({
    groupId: text,
    rankedPlayers: integer,
    rankUp: boolean,
    opponentId: nullable(text),
  }),
} as const;
export type InboxKind = keyof typeof inboxKinds;

export const inboxShape = shape({ id: text, type: oneOf(inboxTypes), playerId: text, time: timeOfWrite });
type InboxBase = RecordOf<typeof inboxShape>;

export type InboxMessageOf<Kind extends InboxKind> = InboxBase & { readonly type: Kind } & RecordOf<
    (typeof inboxKinds)[Kind]
  >;

/** A message from the backend to one player. `isComplete` is false if the fields of its kind couldn't be read. */
export type InboxMessage =
  | { [Kind in InboxKind]: InboxMessageOf<Kind> & { readonly isComplete: true } }[InboxKind]
  | (InboxBase & { readonly isComplete: false });

const isKind = (type: string): type is InboxKind => Object.hasOwn(inboxKinds, type);

/** Fails without id, type or player. If other fields can't be read, the message has only these. */
export function readInboxMessage(data: StoredMap): InboxMessage {
  const base = inboxShape.read(data);
  if (!isKind(base.type)) return { ...base, isComplete: false };
  try {
    return { ...base, ...inboxKinds[base.type].read(data), isComplete: true } as InboxMessage;
  } catch {
    return { ...base, isComplete: false };
  }
}

export function inboxMessageToJson(message: InboxMessage): WriteMap {
  const base = inboxShape.write(message);
  if (!message.isComplete) return base;
  const kind = inboxKinds[message.type] as { write(record: unknown): WriteMap };
  return { ...base, ...kind.write(message) };
}
