/** Returns the record; undefined if it can't be read. Rules refuse writes that would leave an unreadable record. */
export function readable<Value>(read: () => Value): Value | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}
