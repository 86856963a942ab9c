/** What an operator can do about errors of the data folder, by error code. */
const advices: ReadonlyArray<readonly [codes: RegExp, advice: string]> = [
  [
    /^(SQLITE_FULL|ENOSPC)/,
    'The disk is full. Make room on it: phones keep what players do, and send it again until it is stored',
  ],
  [
    /^(SQLITE_(IOERR|READONLY|CANTOPEN)|EACCES|EROFS|ENOTDIR|EEXIST)/,
    'The data folder can’t be used. Check that it is a folder which the game may read and write, or choose another DATA_DIR',
  ],
  [
    /^SQLITE_(CORRUPT|NOTADB)/,
    'The data file is damaged. Stop the game, move all files whose name begins with "backend.sqlite" away, and put a backup in their place, or begin with an empty game',
  ],
];

const codeOf = (error: unknown) => String((error as { code?: unknown } | null)?.code);

/** Returns what to do about an error of the data folder; undefined for other errors. */
export const adviceFor = (error: unknown): string | undefined =>
  advices.find(([codes]) => codes.test(codeOf(error)))?.[1];

/** True for errors that end by themselves or by what an operator does, so that a request can be sent again. */
export const isTemporary = (error: unknown): boolean =>
  /^SQLITE_(FULL|IOERR|BUSY|READONLY|CANTOPEN)/.test(codeOf(error));

/** Milliseconds for which an advice isn't repeated: with a full disk every request fails. */
const silence = 60_000;
const given = new Map<string, number>();

/** Logs an error, or what to do about it. */
export function logFailure(what: string, error: unknown): void {
  const advice = adviceFor(error);
  if (!advice) {
    console.error(what, error);
    return;
  }
  if (Date.now() - (given.get(advice) ?? 0) < silence) return;
  given.set(advice, Date.now());
  console.error(`${what}. ${advice}.`);
}
