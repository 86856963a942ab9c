import type { StoredMap, WriteMap } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { maxMessageLength } from '../ChatMessage';
import { groupChatMessageTypes, groupDetailsChangeTypes, tiers } from '../enumerations';
import { asFields } from '../fields';
import {
  type Field,
  type FieldTable,
  integer,
  mapOf,
  maxLength,
  nullable,
  oneOf,
  type RecordOf,
  shape,
  text,
  texts,
  time,
} from '../shape';
import { decodeStoredEnum } from '../storedEnum';
import { dateFromJson, isoText } from '../times';

const drawing = {
  /** Who drew. */
  senderId: text,
  drawingKey: text,
  /** Who liked the drawing, with the message that told so. */
  likeChats: nullable(mapOf(text)),
};
const tier = { tier: oneOf(tiers) };
const player = { playerId: text };

const isoTime: Field<Timestamp> = { read: (fields, key) => dateFromJson(fields[key]), write: isoText };

/** What each kind of message holds beside its type, time and reactions. */
export const groupChatKinds = {
  text: shape({ text: maxLength(maxMessageLength, text), senderId: text, replyToMessageId: nullable(text) }),
  drawingSent: shape({ ...drawing, slotId: text }),
  guess: shape({ ...drawing, guesserId: text, position: integer }),
  attemptedGuess: shape({ ...drawing, points: integer, guesserId: text }),
  drawingExpire: shape(drawing),
  drawingFail: shape(drawing),
  newCanvasAdded: shape({ senderId: text, canvasDrawings: integer }),
  questStarted: shape(tier),
  questGoalNotAchieved: shape(tier),
  questCompleted: shape({ ...tier, rewardedPlayers: texts, expireAt: nullable(isoTime) }),
  questCanvasAdded: shape({ canvasDrawings: integer, count: integer }),
  weeklyRaceStarted: shape({}),
  weeklyRaceCompleted: shape({ topRankHolders: texts }),
  groupCreated: shape({ name: text }),
  groupPlayerAdded: shape({ inviterId: text, inviteeId: text }),
  groupPlayerJoined: shape(player),
  groupPlayerPromotedToOwner: shape(player),
  groupPlayerPromotedToModerator: shape(player),
  groupPlayerLeft: shape(player),
  groupPlayerKicked: shape({ kickerId: text, ...player }),
  groupDetailsUpdated: shape({ name: nullable(text), detail: oneOf(groupDetailsChangeTypes), ...player }),
  groupStreakBroken: shape({ streak: integer }),
  groupDrawingLiked: shape({ players: texts, senderId: text, replyToMessageId: text }),
} as const;
export type GroupChatKind = keyof typeof groupChatKinds;

const commonShape = shape({ time, reactions: nullable(mapOf(text)) });

/** What the document of each kind of message holds. */
export const groupChatVariants: readonly FieldTable[] = Object.values(groupChatKinds).map(({ fields }) => ({
  type: integer,
  ...commonShape.fields,
  ...fields,
}));

type Common = { readonly time: Timestamp; readonly reactions?: Readonly<Record<string, string>> | undefined };

export type GroupChatMessageOf<Kind extends GroupChatKind> = { readonly type: Kind } & Common &
  RecordOf<(typeof groupChatKinds)[Kind]>;

/** One line of a group's life: what somebody wrote, or what happened. */
export type GroupChatMessage =
  { [Kind in GroupChatKind]: GroupChatMessageOf<Kind> }[GroupChatKind] | UnknownGroupChatMessage;

/** Stands for a message that is missing or that this version can't read. */
export type UnknownGroupChatMessage = { readonly type: 'unknown' } & Common;

/** A message with the id of its document. */
export interface GroupChatItem {
  readonly id: string;
  readonly message: GroupChatMessage;
}

export const unknownGroupChatMessage = (): UnknownGroupChatMessage => ({
  type: 'unknown',
  time: Timestamp.now(),
});

/** Fails when the document is no message of a known kind. */
export function readGroupChatMessage(data: StoredMap): GroupChatMessage {
  const fields = asFields(data, 'message');
  const type = decodeStoredEnum(groupChatMessageTypes, fields.type);
  if (type === 'unknown') return unknownGroupChatMessage();
  return { type, ...commonShape.read(data), ...groupChatKinds[type].read(data) } as GroupChatMessage;
}

export function groupChatMessageToJson(message: GroupChatMessage): WriteMap {
  const { type, time, reactions } = message;
  const common = { type: groupChatMessageTypes[type], ...commonShape.write({ time, reactions }) };
  if (type === 'unknown') return common;
  const kind = groupChatKinds[type] as { write(record: unknown): WriteMap };
  return { ...common, ...kind.write(message) };
}
