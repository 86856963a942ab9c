import { ByteBuffer } from './ByteBuffer';
import { type GuessCommand, type GuessCommandType, guessCommandTypes } from './GuessCommand';

/** Single bytes in packed order, or one list after its length. */
type Payload = readonly string[] | { readonly list: string; readonly emptyAs: readonly number[] | undefined };

const payloads: Partial<Record<GuessCommandType, Payload>> = {
  guessLetter: ['index'],
  recallLetter: ['index'],
  useBullseye: ['index', 'tile'],
  useBulb: ['index', 'tile'],
  useBullseyeV2: ['index', 'tile'],
  useBulbV2: ['index', 'tile'],
  shuffleV2: ['seed'],
  swapTiles: ['tileIndexA', 'tileIndexB'],
  useBomb: { list: 'indexes', emptyAs: undefined },
  useBombV2: { list: 'indexes', emptyAs: undefined },
  shuffle: { list: 'order', emptyAs: [] },
};

type Values = Readonly<Record<string, number | readonly number[] | undefined>>;

export function packGuessLog(commands: readonly GuessCommand[]): string {
  const buffer = new ByteBuffer([0]);
  for (const command of commands) {
    if (command.type === 'unknown') continue;
    encodeGuessCommandHeader(buffer, command);
    const values = command as unknown as Values;
    const payload = payloads[command.type] ?? [];
    if ('list' in payload) {
      const list = (values[payload.list] ?? []) as readonly number[];
      buffer.writeByte(list.length);
      buffer.appendBytes(list);
    } else {
      for (const key of payload) buffer.writeByte(values[key] as number);
    }
  }
  return buffer.toBase64();
}

/** Kind and width of the delay in one byte, then the delay in 0 to 3 bytes. */
function encodeGuessCommandHeader(buffer: ByteBuffer, { type, ctime }: GuessCommand): void {
  const width = ctime <= 0 ? 0 : ctime < 0x100 ? 1 : ctime < 0x10000 ? 2 : 3;
  buffer.writeByte((guessCommandTypes.indexOf(type) << 2) | width);
  buffer.writeLittleEndian(width, ctime);
}

/** Fails when the text is not Base64; a log that was cut short reads as far as it goes. */
export function unpackGuessLog(text: string): GuessCommand[] {
  const buffer = ByteBuffer.fromBase64(text);
  buffer.readByte();
  const commands: GuessCommand[] = [];
  while (!buffer.atEnd) {
    const header = buffer.readByte();
    const type = guessCommandTypes[header >> 2] ?? 'unknown';
    const ctime = buffer.readLittleEndian(header & 3);
    if (type === 'unknown') continue;
    const payload = payloads[type] ?? [];
    const values: Record<string, unknown> = {};
    if ('list' in payload) {
      const list: number[] = [];
      for (let left = buffer.readByte(); left > 0 && !buffer.atEnd; left -= 1) list.push(buffer.readByte());
      const value = list.length > 0 ? list : payload.emptyAs;
      if (value) values[payload.list] = value;
    } else {
      for (const key of payload) values[key] = buffer.readByte();
    }
    commands.push({ type, ctime, ...values } as GuessCommand);
  }
  return commands;
}
