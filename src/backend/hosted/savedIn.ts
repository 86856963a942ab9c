import type { Persistence } from 'firebase/auth';

interface Place {
  getItem(key: string): string | null | Promise<string | null>;
  setItem(key: string, text: string): unknown;
  removeItem(key: string): unknown;
}

/** Lets Firebase save the sign-in in a place that it doesn't know itself. It expects a class with these members. */
export function savedIn(place: Place): Persistence {
  return class {
    static readonly type = 'LOCAL';
    readonly type = 'LOCAL';
    /** Takes over a sign-in that is saved in one of Firebase's own places. */
    readonly _shouldAllowMigration = true;
    _isAvailable = async () => true;
    _set = async (key: string, value: unknown) => void (await place.setItem(key, JSON.stringify(value)));
    _get = async (key: string) => JSON.parse((await place.getItem(key)) ?? 'null');
    _remove = async (key: string) => void (await place.removeItem(key));
    _addListener = () => {};
    _removeListener = () => {};
  };
}
