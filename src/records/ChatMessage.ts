import type { StoredMap, WriteMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { chatMessageTypes } from './enumerations';
import { asFields, type Fields, optional, readBoolean, readMap, readText } from './fields';
import { readTime } from './readTime';
import { boolean, type FieldTable, integer, mapOf, maxLength, nullable, text, time } from './shape';
import { decodeStoredEnum } from './storedEnum';

/** Player ids with what each of them left. */
type Marks = Readonly<Record<string, string>>;

interface MessageBase {
  readonly senderId: string;
  /** When the backend stored it. */
  readonly time: Timestamp;
  /** One emoji a player. */
  readonly reactions?: Marks;
}

export interface TextChatMessage extends MessageBase {
  readonly type: 'text';
  readonly text: string;
  /** The message that this one answers. */
  readonly replyToId?: string;
}

interface AboutDrawing extends MessageBase {
  readonly drawingKey: string;
  /** Who liked the drawing, with the message that told so. */
  readonly likes?: Marks;
}

export interface DrawingChatMessage extends AboutDrawing {
  readonly type: 'drawing';
}

export interface GuessedChatMessage extends AboutDrawing {
  readonly type: 'guessed';
  readonly guessed: boolean;
}

/** In characters. */
export const maxMessageLength = 10_000;

const marks = nullable(mapOf(text));
const everyMessage = { m_type: integer, m_from: text, m_time: time, reactions: marks };

/** What the documents of messages hold: words, or what is said about a drawing. */
export const chatMessageVariants: readonly FieldTable[] = [
  { ...everyMessage, m_text: maxLength(maxMessageLength, text), m_reply: nullable(text) },
  { ...everyMessage, m_dkey: text, m_guessed: nullable(boolean), m_likes: marks },
];

/** Stands where a message is missing or can't be read. */
export interface EmptyChatMessage extends MessageBase {
  readonly type: 'unknown';
}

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

function readMarks(fields: Fields, key: string): Marks {
  const marks = readMap(fields, key);
  return Object.fromEntries(Object.keys(marks).map((playerId) => [playerId, readText(marks, playerId)]));
}

/** Fails when the document is no message of a known kind. */
export function readChatMessage(data: StoredMap | undefined): ChatMessage {
  if (!data) return emptyGameChatMessage();
  const fields = asFields(data, 'message');
  const type = decodeStoredEnum(chatMessageTypes, fields.m_type);
  const reactions = optional(fields, 'reactions', readMarks, undefined);
  const base = {
    senderId: readText(fields, 'm_from'),
    time: readTime(fields, 'm_time'),
    ...(reactions && { reactions }),
  };
  if (type === 'unknown') return emptyGameChatMessage();
  if (type === 'text') {
    const replyToId = optional(fields, 'm_reply', readText, undefined);
    return { ...base, type, text: readText(fields, 'm_text'), ...(replyToId && { replyToId }) };
  }
  const likes = optional(fields, 'm_likes', readMarks, undefined);
  const about = { ...base, drawingKey: readText(fields, 'm_dkey'), ...(likes && { likes }) };
  return type === 'drawing'
    ? { ...about, type }
    : { ...about, type, guessed: optional(fields, 'm_guessed', readBoolean, false) };
}

/** Every key of the message's kind, with null for what it lacks. */
export function chatMessageToJson(message: ChatMessage): WriteMap {
  const base = {
    m_type: chatMessageTypes[message.type],
    m_from: message.senderId,
    m_time: message.time,
    reactions: message.reactions ?? null,
  };
  switch (message.type) {
    case 'text':
      return { ...base, m_text: message.text, m_reply: message.replyToId ?? null };
    case 'drawing':
      return { ...base, m_dkey: message.drawingKey, m_likes: message.likes ?? null };
    case 'guessed':
      return {
        ...base,
        m_dkey: message.drawingKey,
        m_guessed: message.guessed,
        m_likes: message.likes ?? null,
      };
    case 'unknown':
      return base;
  }
}
