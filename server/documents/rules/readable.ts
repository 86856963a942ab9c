/** What the reader makes of a record; undefined when it cannot. A write that leaves such a record is refused. */
export function readable<Value>(read: () => Value): Value | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}
