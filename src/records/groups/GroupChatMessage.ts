import type { StoredMap, WriteMap } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { maxMessageLength } from '../ChatMessage';
import { groupChatMessageTypes, groupDetailsChangeTypes, tiers } from '../enumerations';
import {
  type Field,
  type FieldTable,
  integer,
  mapOf,
  maxLength,
  nullable,
  oneOf,
  optional,
  type RecordOf,
  shape,
  text,
  texts,
  time,
} from '../shape';
import { dateFromJson, isoText } from '../times';

/** One text for each player, by the player's id. */
const marks = mapOf(text);

/** Fields that all messages have. */
export const groupChatMessageShape = shape({
  type: oneOf(groupChatMessageTypes),
  time,
  reactions: optional(marks, null),
});

const message = <Table extends FieldTable>(fields: Table) =>
  shape({ ...groupChatMessageShape.fields, ...fields });

const drawing = {
  /** Id of the artist. */
  senderId: text,
  drawingKey: text,
  /** Players who liked the drawing, each with the id of the message that announced it. */
  likeChats: nullable(marks),
};
const tier = { tier: oneOf(tiers) };
const player = { playerId: text };

const isoTime: Field<Timestamp, string> = {
  read: (fields, key) => dateFromJson(fields[key]),
  write: isoText,
};

export const groupChatKinds = {
  text: message({
    text: maxLength(maxMessageLength, text),
    senderId: text,
    replyToMessageId: nullable(text),
  }),
  drawingSent: message({ ...drawing, slotId: text }),
  guess: message({ ...drawing, guesserId: text, position: integer }),
  attemptedGuess: message({ ...drawing, points: integer, guesserId: text }),
  drawingExpire: message(drawing),
  drawingFail: message(drawing),
  newCanvasAdded: message({ senderId: text, canvasDrawings: integer }),
  questStarted: message(tier),
  questGoalNotAchieved: message(tier),
  questCompleted: message({ ...tier, rewardedPlayers: texts, expireAt: nullable(isoTime) }),
  questCanvasAdded: message({ canvasDrawings: integer, count: integer }),
  weeklyRaceStarted: message({}),
  weeklyRaceCompleted: message({ topRankHolders: texts }),
  groupCreated: message({ name: text }),
  groupPlayerAdded: message({ inviterId: text, inviteeId: text }),
  groupPlayerJoined: message(player),
  groupPlayerPromotedToOwner: message(player),
  groupPlayerPromotedToModerator: message(player),
  groupPlayerLeft: message(player),
  groupPlayerKicked: message({ kickerId: text, ...player }),
  groupDetailsUpdated: message({ name: nullable(text), detail: oneOf(groupDetailsChangeTypes), ...player }),
  groupStreakBroken: message({ streak: integer }),
  groupDrawingLiked: message({ players: texts, senderId: text, replyToMessageId: text }),
};
export type GroupChatKind = keyof typeof groupChatKinds;

export type GroupChatMessageOf<Kind extends GroupChatKind> = RecordOf<(typeof groupChatKinds)[Kind]> & {
  readonly type: Kind;
};

/** One entry in a group's chat: a member's text, or something that happened in the group. */
export type GroupChatMessage =
  { [Kind in GroupChatKind]: GroupChatMessageOf<Kind> }[GroupChatKind] | UnknownGroupChatMessage;

/** Replaces a message that is missing or that this version can't read. */
export type UnknownGroupChatMessage = RecordOf<typeof groupChatMessageShape> & { readonly type: 'unknown' };

/** A message with the id of its document. */
export interface GroupChatItem {
  readonly id: string;
  readonly message: GroupChatMessage;
}

const unknownGroupChatMessage = (): UnknownGroupChatMessage => ({
  type: 'unknown',
  time: Timestamp.now(),
});

/** Fails if the document isn't a message of a known kind. */
export function readGroupChatMessage(data: StoredMap): GroupChatMessage {
  const { type } = groupChatMessageShape.read(data);
  return type === 'unknown'
    ? unknownGroupChatMessage()
    : (groupChatKinds[type].read(data) as GroupChatMessage);
}

export function groupChatMessageToJson(message: GroupChatMessage): WriteMap {
  const { write } = message.type === 'unknown' ? groupChatMessageShape : groupChatKinds[message.type];
  return (write as (message: GroupChatMessage) => WriteMap)(message);
}
