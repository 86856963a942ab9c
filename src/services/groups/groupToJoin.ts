import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';

const key = 'groupToJoin';

/**
 * Saves the group of an invitation that the player's level doesn't allow yet. The player is asked again once it does.
 */
export const keepGroupToJoin = (groupId: string): void =>
  void service(PreferenceStore).setStringPreference(key, groupId);

export const groupToJoin = (): string | undefined => service(PreferenceStore).readPreferenceString(key);

export const forgetGroupToJoin = (): void => void service(PreferenceStore).removePreference(key);
