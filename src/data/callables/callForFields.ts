import type { Functions } from '../../backend/Backend';
import { BackendError } from '../../backend/BackendError';
import type { WriteMap } from '../../backend/Documents';
import { asFields, type Fields } from '../../records/fields';

/**
 * Calls a backend function that responds with JSON text. Returns undefined if the backend refuses or can't be
 * reached.
 */
export async function callForFields(
  functions: Functions,
  name: string,
  request: WriteMap,
): Promise<Fields | undefined> {
  let answer: unknown;
  try {
    answer = await functions.call(name, request);
  } catch (error) {
    if (!(error instanceof BackendError)) throw error;
    console.error(`${name} failed`, error.code, error.details ?? '', error.message);
    return undefined;
  }
  return asFields(JSON.parse(String(answer)), name);
}
