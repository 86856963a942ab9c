import { Capacitor } from '@capacitor/core';
import { distinctUntilChanged, type Observable } from 'rxjs';
import type { Backend as BackendType, Messages, PermissionStatus } from '../backend/Backend';
import { nowMillis } from '../backend/clock';
import { newUuid } from '../records/uuid';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { Disposer, type Release } from '../state/Disposer';
import { day, hour } from '../state/durations';
import { inTime } from '../state/waits';

const deviceKey = 'keyPnDeviceId';
const tokenKey = 'keyPnToken';
const savedKey = 'keyPnTokenLastSaved';
/**
 * Saves who was registered last. Two players of one phone share a token, so the backend must be told whose
 * notifications it receives now.
 */
const playerKey = 'keyPnPlayerId';
const registrationLifetime = 8 * day;
const firstPause = 20_000;
const maxPause = hour;
/** Milliseconds. On a bad line, the next player needn't wait longer for their notifications. */
const deletionTimeout = 10_000;

/** Pending while the former player's token is being deleted. The phone would still give it to the next one, too. */
let deletion: Promise<void> | undefined;

/** Ends the push notifications of whoever has used this phone. */
export function deletePushToken(messages: Pick<Messages, 'deleteToken'>): void {
  deletion = messages
    .deleteToken()
    .catch((error) => console.warn('The phone may still receive notifications', error))
    .finally(() => {
      deletion = undefined;
    });
}

interface PushTokensNeeds {
  readonly playerId: string;
  readonly backend: Pick<BackendType, 'messages' | 'functions'>;
  readonly preferences: PreferenceStore;
  readonly analytics: Pick<AppAnalytics, 'setPushToken'>;
  /** Emits changes, since some phones have no token before the player allows notifications. */
  readonly permission: Observable<PermissionStatus>;
}

/** Registers the phone at the backend for the player's push notifications. */
export class PushTokens {
  private readonly resources = new Disposer();
  private stopWaiting: Release = () => {};

  constructor(private readonly needs: PushTokensNeeds) {
    const changes = needs.permission.pipe(distinctUntilChanged());
    this.resources.add(changes.subscribe(() => void this.register(firstPause)));
  }

  /** Also ends the player's push notifications: others may use this phone after the sign-out. */
  close(): void {
    this.resources.dispose();
    deletePushToken(this.needs.backend.messages);
  }

  /** Retries after a failure, with longer and longer pauses. */
  private async register(pause: number): Promise<void> {
    const again = () => {
      // The permission may have changed meanwhile, which began another chain of attempts.
      this.stopWaiting();
      this.stopWaiting = this.resources.after(pause, () => void this.register(Math.min(pause * 2, maxPause)));
    };
    try {
      if (!(await this.sendNews())) again();
    } catch (error) {
      console.warn('The phone cannot be registered for notifications yet', error);
      if (!this.resources.disposed) again();
    }
  }

  /** Returns false if the backend has refused the token. */
  private async sendNews(): Promise<boolean> {
    const { playerId, backend, preferences, analytics } = this.needs;
    if (deletion) await inTime(deletionTimeout, deletion);
    const token = await backend.messages.token();
    if (!token || this.resources.disposed) return true;
    analytics.setPushToken(token);
    let deviceId = preferences.readPreferenceString(deviceKey);
    if (!deviceId) {
      deviceId = newUuid();
      await preferences.setStringPreference(deviceKey, deviceId);
    }
    const age = nowMillis() - (preferences.prefGetInt(savedKey) ?? 0);
    const isKnown =
      preferences.readPreferenceString(tokenKey) === token &&
      preferences.readPreferenceString(playerKey) === playerId;
    if (isKnown && age >= 0 && age < registrationLifetime) return true;

    const platform = Capacitor.getPlatform();
    const answer = await backend.functions.call('updateToken', {
      platform: platform === 'web' ? 'unknown' : platform,
      deviceId,
      token,
    });
    if (JSON.parse(String(answer)).success !== true) return false;
    await preferences.setStringPreference(tokenKey, token);
    await preferences.setStringPreference(playerKey, playerId);
    await preferences.prefSetInt(savedKey, nowMillis());
    return true;
  }
}
