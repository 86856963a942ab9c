import { Timestamp } from '../backend/Timestamp';

function sameValue(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  if (one instanceof Timestamp) return one.equals(other);
  const keys = new Set([...Object.keys(one), ...Object.keys(other)]) as Set<keyof typeof one>;
  return [...keys].every((key) => sameValue(one[key], other[key]));
}

/** Returns whether two records have equal values, including those of nested records. */
export function sameRecord<Value extends object>(one: Value, other: Value): boolean {
  return sameValue(one, other);
}
