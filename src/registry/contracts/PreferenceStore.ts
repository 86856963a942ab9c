import { serviceKey } from '../Registry';

export type PreferenceValue = number | boolean | string | string[];

/** Small settings of this device. Reads are immediate; a write returns whether the device has stored it. */
export interface PreferenceStore {
  prefGetInt(key: string): number | undefined;
  prefGetBool(key: string): boolean | undefined;
  readPreferenceString(key: string): string | undefined;
  readStringListPreference(key: string): string[] | undefined;
  prefContainsKey(key: string): boolean;
  prefSetInt(key: string, value: number): Promise<boolean>;
  prefSetBool(key: string, value: boolean): Promise<boolean>;
  setStringPreference(key: string, value: string): Promise<boolean>;
  setStringListPreference(key: string, value: readonly string[]): Promise<boolean>;
  removePreference(key: string): Promise<boolean>;
}

export const PreferenceStore = serviceKey<PreferenceStore>('PreferenceStore');
