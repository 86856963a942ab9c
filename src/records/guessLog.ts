import { ByteBuffer } from './ByteBuffer';
import { type GuessCommand, type GuessPayload, guessPayloads } from './GuessCommand';

/**
 * Logs don't store the length of a move's data, so an older app can't skip moves that it doesn't know. From this kind
 * on, each byte of data is therefore written as two moves without delay, of kinds that will never exist (32 to 47).
 * An older app ignores them one by one, and reads the next real move correctly.
 */
const firstSkippable = 16;
const halfByteMark = 0x80;

type Kinds = Readonly<Record<string, GuessPayload>>;
type Values = Readonly<Record<string, number | readonly number[] | undefined>>;

export function packGuessLog(commands: readonly GuessCommand[], kinds: Kinds = guessPayloads): string {
  const buffer = new ByteBuffer([0]);
  const types = Object.keys(kinds);
  for (const command of commands) {
    if (command.type === 'unknown') continue;
    const kind = types.indexOf(command.type);
    encodeGuessCommandHeader(buffer, kind, command.ctime);
    const bytes = payloadBytes(kinds[command.type] ?? [], command as unknown as Values);
    buffer.appendBytes(kind < firstSkippable ? bytes : bytes.flatMap(toHalfBytes));
  }
  return buffer.toBase64();
}

/** Writes the kind and the size of the delay in one byte, then the delay in 0 to 3 bytes. */
function encodeGuessCommandHeader(buffer: ByteBuffer, kind: number, ctime: number): void {
  const width = ctime <= 0 ? 0 : ctime < 0x100 ? 1 : ctime < 0x10000 ? 2 : 3;
  buffer.writeByte((kind << 2) | width);
  buffer.writeLittleEndian(width, ctime);
}

function payloadBytes(payload: GuessPayload, values: Values): readonly number[] {
  if (!('list' in payload)) return payload.map((key) => values[key] as number);
  const list = (values[payload.list] ?? []) as readonly number[];
  return [list.length, ...list];
}

const toHalfBytes = (byte: number): number[] =>
  [byte >> 4, byte].map((half) => halfByteMark | ((half & 15) << 2));

const readHalfByte = (buffer: ByteBuffer): number => (buffer.readByte() >> 2) & 15;

/** Fails if the text isn't Base64. A log that was cut off is read up to its end. */
export function unpackGuessLog(text: string, kinds: Kinds = guessPayloads): GuessCommand[] {
  const buffer = ByteBuffer.fromBase64(text);
  const types = Object.keys(kinds);
  buffer.readByte();
  const commands: GuessCommand[] = [];
  while (!buffer.atEnd) {
    const header = buffer.readByte();
    const kind = header >> 2;
    const type = types[kind] ?? 'unknown';
    const ctime = buffer.readLittleEndian(header & 3);
    if (type === 'unknown') continue;
    const readByte = () =>
      kind < firstSkippable ? buffer.readByte() : (readHalfByte(buffer) << 4) | readHalfByte(buffer);
    const payload = kinds[type] ?? [];
    const values: Record<string, unknown> = {};
    if ('list' in payload) {
      const list: number[] = [];
      for (let left = readByte(); left > 0 && !buffer.atEnd; left -= 1) list.push(readByte());
      const value = list.length > 0 ? list : payload.emptyAs;
      if (value) values[payload.list] = value;
    } else {
      for (const key of payload) values[key] = readByte();
    }
    commands.push({ type, ctime, ...values } as GuessCommand);
  }
  return commands;
}
