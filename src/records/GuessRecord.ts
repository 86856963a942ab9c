import { Timestamp } from '../backend/Timestamp';
import { isMissing, readText } from './fields';
import type { GuessCommand } from './GuessCommand';
import { packGuessLog, unpackGuessLog } from './guessLog';
import {
  boolean,
  type Field,
  integer,
  maxLength,
  nested,
  onceFinished,
  optional,
  type RecordOf,
  shape,
  storedAs,
  text,
} from './shape';
import { parseTimestamp } from './times';
import { newUuid } from './uuid';

const resultShape = shape({
  /** False if the player gave up. */
  guessed: boolean,
  /** The game's streak before this turn. */
  previousStreak: integer,
  guessTime: integer,
});
export type GuessResult = RecordOf<typeof resultShape>;

/** Refuses values that are longer than any guess made by hand: replaying them could block the phone for long. */
const replayable = <Value>(limit: number, field: Field<Value, string>): Field<Value, string> =>
  maxLength(limit, {
    ...field,
    read(fields, key) {
      if (readText(fields, key).length > limit) throw new RangeError('The guess is too long to replay');
      return field.read(fields, key);
    },
  });

const commands: Field<GuessCommand[], string> = {
  read: (fields, key) => unpackGuessLog(readText(fields, key)),
  write: packGuessLog,
};

const createdAt: Field<Timestamp> = {
  read(fields, key) {
    if (isMissing(fields[key])) throw new TypeError(`"${key}" must be a time`);
    return parseTimestamp(fields[key]);
  },
  write: (value) => value,
  maxAhead: 0,
};

/** A player's guess of one drawing, with every move for the replay. */
export const guessRecordShape = shape({
  /** Grows during the turn. */
  commands: storedAs('gb', replayable(200_000, commands)),
  dkey: text,
  word: text,
  tileSet: optional(replayable(64, text), null),
  id: text,
  pid: text,
  gid: text,
  /** Id of the canvas with the drawing. */
  cid: text,
  createAt: createdAt,
  result: onceFinished('A guess is stored only when its turn has ended', nested(resultShape)),
});
export type GuessRecord = Omit<RecordOf<typeof guessRecordShape>, 'result'> & {
  /** Set when the turn ends. */
  result?: GuessResult;
};
export const { read: readGuessRecord, write: guessRecordToJson } = guessRecordShape;

export type GuessTurn = Pick<GuessRecord, 'dkey' | 'word' | 'tileSet' | 'pid' | 'gid' | 'cid'>;

export function newGuessRecord(turn: GuessTurn): GuessRecord {
  return { ...turn, commands: [], id: newUuid(), createAt: Timestamp.now() };
}
