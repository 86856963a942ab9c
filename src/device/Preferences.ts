import { Preferences as NativePreferences } from '@capacitor/preferences';
import type { PreferenceStore, PreferenceValue } from '../registry/contracts/PreferenceStore';

/** Loads every stored value. Later reads come from memory, even if the device can't store anything. */
export async function loadPreferenceStore(): Promise<PreferenceStore> {
  const { keys } = await NativePreferences.keys().catch((error) => {
    console.error('The preferences cannot be read', error);
    return { keys: [] };
  });
  const values = new Map<string, PreferenceValue>();
  await Promise.all(
    keys.map(async (key) => {
      const { value } = await NativePreferences.get({ key });
      const parsed = value === null ? undefined : parseStored(value);
      if (parsed !== undefined) values.set(key, parsed);
    }),
  );
  followOtherTabs(values);
  return new DevicePreferenceStore(values);
}

/** Prefix of the keys under which browsers store the values. */
const webPrefix = 'CapacitorStorage.';

/** In a browser the game may be open in several tabs. Updates this tab when another one has stored a value. */
function followOtherTabs(values: Map<string, PreferenceValue>): void {
  window.addEventListener('storage', ({ key, newValue }) => {
    if (!key?.startsWith(webPrefix)) return;
    const name = key.slice(webPrefix.length);
    const value = newValue === null ? undefined : parseStored(newValue);
    if (value === undefined) values.delete(name);
    else values.set(name, value);
  });
}

function parseStored(text: string): PreferenceValue | undefined {
  try {
    const value: unknown = JSON.parse(text);
    if (typeof value === 'number' || typeof value === 'boolean' || typeof value === 'string') return value;
    if (Array.isArray(value) && value.every((item) => typeof item === 'string')) return value;
  } catch {
    // Other libraries may store values of their own here.
  }
  return undefined;
}

class DevicePreferenceStore implements PreferenceStore {
  constructor(private readonly values: Map<string, PreferenceValue>) {}

  prefGetInt(key: string): number | undefined {
    return this.read(key, (value): value is number => typeof value === 'number');
  }

  prefGetBool(key: string): boolean | undefined {
    return this.read(key, (value): value is boolean => typeof value === 'boolean');
  }

  readPreferenceString(key: string): string | undefined {
    return this.read(key, (value): value is string => typeof value === 'string');
  }

  readStringListPreference(key: string): string[] | undefined {
    return this.read(key, (value): value is string[] => Array.isArray(value))?.slice();
  }

  prefContainsKey(key: string): boolean {
    return this.values.has(key);
  }

  prefSetInt(key: string, value: number): Promise<boolean> {
    return this.write(key, value);
  }

  prefSetBool(key: string, value: boolean): Promise<boolean> {
    return this.write(key, value);
  }

  setStringPreference(key: string, value: string): Promise<boolean> {
    return this.write(key, value);
  }

  setStringListPreference(key: string, value: readonly string[]): Promise<boolean> {
    return this.write(key, [...value]);
  }

  removePreference(key: string): Promise<boolean> {
    this.values.delete(key);
    return accepted(NativePreferences.remove({ key }));
  }

  private write(key: string, value: PreferenceValue): Promise<boolean> {
    this.values.set(key, value);
    return accepted(NativePreferences.set({ key, value: JSON.stringify(value) }));
  }

  private read<Value extends PreferenceValue>(
    key: string,
    isKind: (value: PreferenceValue) => value is Value,
  ): Value | undefined {
    const value = this.values.get(key);
    if (value === undefined) return undefined;
    if (!isKind(value)) throw new TypeError(`Preference "${key}" holds another kind of value`);
    return value;
  }
}

async function accepted(write: Promise<void>): Promise<boolean> {
  try {
    await write;
    return true;
  } catch (error) {
    console.error('A preference could not be stored', error);
    return false;
  }
}
