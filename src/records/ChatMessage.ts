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

/** In characters. */
export const maxMessageLength = 10_000;

/** What each player left, by their ids. */
const marks = mapOf(text);

/** The fields that all messages share. */
export const chatMessageShape = shape({
  type: storedAs('m_type', oneOf(chatMessageTypes)),
  senderId: storedAs('m_from', text),
  /** When the backend stored it. */
  time: storedAs('m_time', time),
  /** One emoji a player. */
  reactions: optional(marks, null),
});

const message = <Table extends FieldTable>(fields: Table) => shape({ ...chatMessageShape.fields, ...fields });
const drawingKey = storedAs('m_dkey', text);
/** Who liked the drawing, with the message that told so. */
const likes = storedAs('m_likes', optional(marks, null));

export const chatMessageKinds = {
  text: message({
    text: storedAs('m_text', maxLength(maxMessageLength, text)),
    /** The message that this one answers. */
    replyToId: storedAs('m_reply', optional(text, null)),
  }),
  drawing: message({ drawingKey, likes }),
  guessed: message({ drawingKey, guessed: storedAs('m_guessed', withDefault(boolean, false)), likes }),
};
type Kind = keyof typeof chatMessageKinds;

type MessageOf<Of extends Kind> = RecordOf<(typeof chatMessageKinds)[Of]> & { readonly type: Of };
export type TextChatMessage = MessageOf<'text'>;
export type DrawingChatMessage = MessageOf<'drawing'>;
export type GuessedChatMessage = MessageOf<'guessed'>;
/** Stands where a message is missing or can't be read. */
export type EmptyChatMessage = RecordOf<typeof chatMessageShape> & { readonly type: 'unknown' };

export type ChatMessage = TextChatMessage | DrawingChatMessage | GuessedChatMessage | EmptyChatMessage;

/** A message with the id of its document. */
export interface GameChatItem {
  readonly id: string;
  readonly message: ChatMessage;
}

export const emptyGameChatMessage = (): EmptyChatMessage => ({
  type: 'unknown',
  senderId: '',
  time: Timestamp.now(),
});

/** Fails when the document is no message of a known kind. */
export function readChatMessage(data: StoredMap | undefined): ChatMessage {
  if (!data) return emptyGameChatMessage();
  const { type } = chatMessageShape.read(data);
  return type === 'unknown' ? emptyGameChatMessage() : (chatMessageKinds[type].read(data) as ChatMessage);
}

export function chatMessageToJson(message: ChatMessage): WriteMap {
  const { write } = message.type === 'unknown' ? chatMessageShape : chatMessageKinds[message.type];
  return (write as (message: ChatMessage) => WriteMap)(message);
}
