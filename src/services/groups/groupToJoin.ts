import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';

const key = 'groupToJoin';

/** Whoever is asked into a group before groups open to them is asked again when they do. */
export const keepGroupToJoin = (groupId: string): void =>
  void service(PreferenceStore).setStringPreference(key, groupId);

export const groupToJoin = (): string | undefined => service(PreferenceStore).readPreferenceString(key);

export const forgetGroupToJoin = (): void => void service(PreferenceStore).removePreference(key);
