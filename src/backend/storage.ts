/** The part of the browser's `localStorage` that the backend's client needs. */
export interface KeyValueStorage {
  readonly length: number;
  key(index: number): string | null;
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
}

let shared: KeyValueStorage | undefined;

/** Returns the browser's storage, or one in memory if the browser forbids it or has none. */
export function browserStorage(): KeyValueStorage {
  try {
    shared ??= localStorage ? withSpareRoom(localStorage) : memoryStorage();
  } catch {
    shared = memoryStorage();
  }
  return shared;
}

/**
 * Keeps what doesn't fit into the storage in memory, until the game is closed. `setItem` fails all the same: the player
 * may have to be warned.
 */
function withSpareRoom(storage: KeyValueStorage): KeyValueStorage {
  const spare = new Map<string, string>();
  const added = () => [...spare.keys()].filter((key) => storage.getItem(key) === null);
  // What another tab has stored is newer.
  globalThis.addEventListener?.('storage', ({ key }) => spare.delete(key ?? ''));
  return {
    get length() {
      return storage.length + added().length;
    },
    key: (index) => storage.key(index) ?? added()[index - storage.length] ?? null,
    getItem: (key) => spare.get(key) ?? storage.getItem(key),
    setItem: (key, value) => {
      spare.set(key, value);
      storage.setItem(key, value);
      spare.delete(key);
    },
    removeItem: (key) => {
      spare.delete(key);
      storage.removeItem(key);
    },
  };
}

export function memoryStorage(): KeyValueStorage {
  const items = new Map<string, string>();
  return {
    get length() {
      return items.size;
    },
    key: (index) => [...items.keys()][index] ?? null,
    getItem: (key) => items.get(key) ?? null,
    setItem: (key, value) => void items.set(key, value),
    removeItem: (key) => void items.delete(key),
  };
}

/** Returns all keys that begin with the prefix. */
export function keysIn(storage: KeyValueStorage, prefix: string): string[] {
  const keys = Array.from({ length: storage.length }, (_, index) => storage.key(index) ?? '');
  return keys.filter((key) => key.startsWith(prefix));
}

/** Saves a value. Returns false if the storage is full: then the value is lost when the game is closed. */
export function saveItem(storage: KeyValueStorage, key: string, value: string): boolean {
  try {
    storage.setItem(key, value);
    return true;
  } catch (error) {
    console.error(`${key} could not be saved`, error);
    return false;
  }
}
