import type { StoredMap, WriteMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { chatMessageTypes } from './enumerations';
import {
  boolean,
  type FieldTable,
  mapOf,
  maxLength,
  oneOf,
  optional,
  type RecordOf,
  shape,
  storedAs,
  text,
  time,
  withDefault,
} from './shape';

/** Number of characters. */
export const maxMessageLength = 10_000;

/** One text for each player, by the player's id. */
const marks = mapOf(text);

/** Fields that all messages have. */
export const chatMessageShape = shape({
  type: storedAs('m_type', oneOf(chatMessageTypes)),
  senderId: storedAs('m_from', text),
  /** Time at which the backend stored the message. */
  time: storedAs('m_time', time),
  /** One emoji for each player. */
  reactions: optional(marks, null),
});

const message = <Table extends FieldTable>(fields: Table) => shape({ ...chatMessageShape.fields, ...fields });
const drawingKey = storedAs('m_dkey', text);
/** Players who liked the drawing, each with the id of the message that announced it. */
const likes = storedAs('m_likes', optional(marks, null));

export const chatMessageKinds = {
  text: message({
    text: storedAs('m_text', maxLength(maxMessageLength, text)),
    /** Id of the message to which this one replies. */
    replyToId: storedAs('m_reply', optional(text, null)),
  }),
  drawing: message({ drawingKey, likes }),
  guessed: message({ drawingKey, guessed: storedAs('m_guessed', withDefault(boolean, false)), likes }),
};
export type GameChatKind = keyof typeof chatMessageKinds;

type MessageOf<Kind extends GameChatKind> = RecordOf<(typeof chatMessageKinds)[Kind]> & {
  readonly type: Kind;
};
export type DrawingChatMessage = MessageOf<'drawing'>;
export type GuessedChatMessage = MessageOf<'guessed'>;
/** Replaces a message that is missing or can't be read. */
export type EmptyChatMessage = RecordOf<typeof chatMessageShape> & { readonly type: 'unknown' };

export type ChatMessage = { [Kind in GameChatKind]: MessageOf<Kind> }[GameChatKind] | EmptyChatMessage;

/** A message with the id of its document. */
export interface GameChatItem {
  readonly id: string;
  readonly message: ChatMessage;
}

const emptyGameChatMessage = (): EmptyChatMessage => ({
  type: 'unknown',
  senderId: '',
  time: Timestamp.now(),
});

/** Fails if the document isn't a message of a known kind. */
export function readChatMessage(data: StoredMap | undefined): ChatMessage {
  if (!data) return emptyGameChatMessage();
  const { type } = chatMessageShape.read(data);
  return type === 'unknown' ? emptyGameChatMessage() : (chatMessageKinds[type].read(data) as ChatMessage);
}

export function chatMessageToJson(message: ChatMessage): WriteMap {
  const { write } = message.type === 'unknown' ? chatMessageShape : chatMessageKinds[message.type];
  return (write as (message: ChatMessage) => WriteMap)(message);
}
