import { describe, expect, it } from 'vitest';
import { type GuessCommand, guessPayloads } from './GuessCommand';
import { guessRecordToJson, newGuessRecord, readGuessRecord } from './GuessRecord';
import { packGuessLog, unpackGuessLog } from './guessLog';

/** These bytes must never change, since stored logs are read for years. */
const golden = 'AAQJyAM26AMBBDMAAAECAgcuLAEqIVo=';
const goldenCommands: GuessCommand[] = [
  { type: 'start', ctime: 0 },
  { type: 'guessLetter', ctime: 200, index: 3 },
  { type: 'swapTiles', ctime: 1000, tileIndexA: 1, tileIndexB: 4 },
  { type: 'useBombV2', ctime: 65536, indexes: [2, 7] },
  { type: 'shuffleV2', ctime: 300, seed: 42 },
  { type: 'success', ctime: 90 },
];

describe('The packed guess log', () => {
  it('is encoded as exactly these bytes', () => {
    expect(packGuessLog(goldenCommands)).toBe(golden);
    expect(unpackGuessLog(golden)).toEqual(goldenCommands);
    expect(packGuessLog([])).toBe('AA==');
    expect(unpackGuessLog('')).toEqual([]);
  });

  it('keeps delays up to 24 bits', () => {
    const delays = [-5, 0, 255, 256, 65535, 65536, 2 ** 24 + 7];
    const log = unpackGuessLog(packGuessLog(delays.map((ctime) => ({ type: 'recall', ctime }))));
    expect(log.map(({ ctime }) => ctime)).toEqual([0, 0, 255, 256, 65535, 65536, 7]);
  });

  it('keeps every kind of move', () => {
    const moves: GuessCommand[] = [
      { type: 'useBomb', ctime: 1, indexes: [3] },
      { type: 'useBombV2', ctime: 1 },
      { type: 'shuffle', ctime: 1, order: [] },
      { type: 'shuffle', ctime: 1, order: [4, 1, 0] },
      { type: 'useBulb', ctime: 1, index: 2, tile: 255 },
      { type: 'useBullseyeV2', ctime: 1, index: 2, tile: 9 },
      { type: 'recallLetter', ctime: 1, index: 2 },
      { type: 'giveUp', ctime: 1 },
    ];
    expect(unpackGuessLog(packGuessLog([{ type: 'unknown', ctime: 9 }, ...moves]))).toEqual(moves);
  });

  it('can be read by older apps that don’t know one of its moves', () => {
    const later = {
      ...guessPayloads,
      laterMove: ['index', 'tile'],
      laterList: { list: 'indexes', emptyAs: [] },
    };
    const moves = [
      { type: 'guessLetter', ctime: 200, index: 3 },
      { type: 'laterMove', ctime: 70000, index: 7, tile: 255 },
      { type: 'laterList', ctime: 300, indexes: [0, 9, 130] },
      { type: 'success', ctime: 90 },
    ] as GuessCommand[];
    const log = packGuessLog(moves, later);
    expect(unpackGuessLog(log, later)).toEqual(moves);
    expect(unpackGuessLog(log)).toEqual([moves[0], moves[3]]);
  });

  it('reads a log that was cut off, and refuses other texts', () => {
    expect(unpackGuessLog(btoa('\x00\x09'))).toEqual([{ type: 'guessLetter', ctime: 0, index: 0 }]);
    expect(() => unpackGuessLog('no log!')).toThrow();
  });
});

describe('A guess record', () => {
  const turn = { dkey: 'd', word: 'CACTUS', tileSet: 'CACTUSQWERTY', pid: 'p', gid: 'g', cid: 'c' };

  it('is read back from its document unchanged', () => {
    const record = newGuessRecord(turn);
    expect(() => guessRecordToJson(record)).toThrow();
    record.commands.push(...goldenCommands);
    record.result = { guessed: true, previousStreak: 4, guessTime: 67126 };
    expect(readGuessRecord(guessRecordToJson(record))).toEqual(record);
  });

  it('is refused without its result or time, or with a pool that is too long', () => {
    const record = newGuessRecord(turn);
    record.result = { guessed: false, previousStreak: 0, guessTime: 0 };
    const stored = guessRecordToJson(record);
    expect(readGuessRecord({ ...stored, tileSet: null }).tileSet).toBeUndefined();
    for (const broken of [{ result: null }, { createAt: null }, { tileSet: 'A'.repeat(1000) }, { gb: '?' }]) {
      expect(() => readGuessRecord({ ...stored, ...broken })).toThrow();
    }
  });
});
