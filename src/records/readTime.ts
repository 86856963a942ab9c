import type { Timestamp } from '../backend/Timestamp';
import { type Fields, isMissing } from './fields';
import { dateFromJson } from './times';

/** Reads a required time that was set by the app, not by the backend. */
export function readTime(fields: Fields, key: string): Timestamp {
  const value = fields[key];
  if (isMissing(value)) throw new TypeError(`"${key}" must be a time`);
  return dateFromJson(value as Parameters<typeof dateFromJson>[0]);
}
