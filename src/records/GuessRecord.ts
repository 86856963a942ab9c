import type { StoredMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { type Fields, isMissing, optional, readBoolean, readInteger, readMap, readText } from './fields';
import type { GuessCommand } from './GuessCommand';
import { packGuessLog, unpackGuessLog } from './guessLog';
import { parseTimestamp } from './times';
import { newUuid } from './uuid';

export interface GuessResult {
  /** False after giving up. */
  readonly guessed: boolean;
  /** The game's streak before this turn counted. */
  readonly previousStreak: number;
  readonly guessTime: number;
}

/** One player's guessing turn on one drawing, replayable move by move. */
export interface GuessRecord {
  /** Grows while the turn runs. */
  readonly commands: GuessCommand[];
  readonly dkey: string;
  readonly word: string;
  readonly tileSet?: string;
  readonly id: string;
  readonly pid: string;
  readonly gid: string;
  /** The canvas that holds the drawing. */
  readonly cid: string;
  readonly createAt: Timestamp;
  /** Set when the turn ends. */
  result?: GuessResult;
}

export type GuessTurn = Pick<GuessRecord, 'dkey' | 'word' | 'tileSet' | 'pid' | 'gid' | 'cid'>;

export function newGuessRecord(turn: GuessTurn): GuessRecord {
  return { ...turn, commands: [], id: newUuid(), createAt: Timestamp.now() };
}

/** Fails for a turn that hasn't ended. */
export function guessRecordToJson(record: GuessRecord): StoredMap {
  if (!record.result) throw new Error('A guess is stored only when its turn has ended');
  const { guessed, previousStreak, guessTime } = record.result;
  return {
    gb: packGuessLog(record.commands),
    dkey: record.dkey,
    word: record.word,
    tileSet: record.tileSet ?? null,
    id: record.id,
    pid: record.pid,
    gid: record.gid,
    cid: record.cid,
    createAt: record.createAt,
    result: { guessed, previousStreak, guessTime },
  };
}

/** Longer than any guess made by hand; what comes from another device could be anything. */
const maxLogLength = 200_000;
const maxTileSetLength = 64;

export function readGuessRecord(fields: Fields): GuessRecord {
  const log = readText(fields, 'gb');
  const tileSet = optional(fields, 'tileSet', readText, undefined);
  if (log.length > maxLogLength || (tileSet?.length ?? 0) > maxTileSetLength) {
    throw new RangeError('The guess is too long to replay');
  }
  if (isMissing(fields.createAt)) throw new TypeError('"createAt" must be a time');
  return {
    commands: unpackGuessLog(log),
    dkey: readText(fields, 'dkey'),
    word: readText(fields, 'word'),
    ...(tileSet !== undefined && { tileSet }),
    id: readText(fields, 'id'),
    pid: readText(fields, 'pid'),
    gid: readText(fields, 'gid'),
    cid: readText(fields, 'cid'),
    createAt: parseTimestamp(fields.createAt as Parameters<typeof parseTimestamp>[0]),
    result: readGuessResult(readMap(fields, 'result')),
  };
}

function readGuessResult(fields: Fields): GuessResult {
  return {
    guessed: readBoolean(fields, 'guessed'),
    previousStreak: readInteger(fields, 'previousStreak'),
    guessTime: readInteger(fields, 'guessTime'),
  };
}
