import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';

const key = 'groupToJoin';

/**
 * Saves the group of an invitation that the player's level doesn't allow yet. The player is asked again once it does.
 */
export const saveGroupToJoin = (groupId: string): void =>
  void service(PreferenceStore).setStringPreference(key, groupId);

export const groupToJoin = (): string | undefined => service(PreferenceStore).readPreferenceString(key);

export const removeGroupToJoin = (): void => void service(PreferenceStore).removePreference(key);
