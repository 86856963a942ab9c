/** A growable list of bytes with a read position. Reading past the end returns zeros and never fails. */
export class ByteBuffer {
  private readonly entries: number[];
  private position = 0;

  constructor(entries: Iterable<number> = []) {
    this.entries = Array.from(entries);
  }

  static fromBase64(text: string): ByteBuffer {
    const characters = atob(text);
    const buffer = new ByteBuffer();
    for (let i = 0; i < characters.length; i++) buffer.entries.push(characters.charCodeAt(i));
    return buffer;
  }

  get length(): number {
    return this.entries.length;
  }

  get atEnd(): boolean {
    return this.position >= this.entries.length;
  }

  writeByte(value: number): void {
    this.entries.push(value);
  }

  /** Writes the least significant byte first. Negative values are written as two's complement. */
  writeLittleEndian(count: number, value: number): void {
    let rest = value;
    for (let i = 0; i < count; i++) {
      this.entries.push(((rest % 256) + 256) % 256);
      rest = Math.floor(rest / 256);
    }
  }

  appendBytes(values: readonly number[]): void {
    for (let i = 0; i < values.length; i++) this.entries.push(values[i]!);
  }

  readByte(): number {
    return this.atEnd ? 0 : this.entries[this.position++]!;
  }

  /** Reads an unsigned value. Bytes missing at the end count as zero. */
  readLittleEndian(count: number): number {
    let value = 0;
    let unit = 1;
    for (let i = 0; i < count && !this.atEnd; i++) {
      value += (this.entries[this.position++]! & 255) * unit;
      unit *= 256;
    }
    return value;
  }

  toBytes(): Uint8Array<ArrayBuffer> {
    return Uint8Array.from(this.entries);
  }

  toBase64(): string {
    const bytes = this.toBytes();
    let characters = '';
    // In slices, since the number of arguments of a call is limited.
    for (let start = 0; start < bytes.length; start += 8192) {
      characters += String.fromCharCode(...bytes.subarray(start, start + 8192));
    }
    return btoa(characters);
  }
}
