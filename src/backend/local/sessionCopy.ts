import { Capacitor } from '@capacitor/core';
import { Preferences } from '@capacitor/preferences';
import type { AccountUser } from '../Backend';
import { sessionMark } from '../shared/protocol';

export interface Session {
  readonly secret: string;
  readonly user: AccountUser;
}

/**
 * Safari deletes what scripts have stored after a week without a visit, and phones delete what an app's page has stored
 * when they run out of room. Both include the only key to a guest's account. So the server keeps a copy of the session
 * in a cookie that scripts can't read and other origins can't use; apps keep one among their settings.
 */
const settingsKey = 'sessionCopy';

const isOwnServer = (url: string) =>
  typeof document !== 'undefined' && new URL(url, location.href).origin === location.origin;

const ask = (url: string, method: string, headers: Record<string, string> = {}) =>
  fetch(`${url}/session`, { method, headers, signal: AbortSignal.timeout(5000) }).catch(() => undefined);

/** Asks the server only if there is a copy, so that new players don't wait for a response. */
export async function readSessionCopy(url: string): Promise<string | undefined> {
  if (Capacitor.isNativePlatform()) {
    const kept = await Preferences.get({ key: settingsKey }).catch(() => undefined);
    return kept?.value ?? undefined;
  }
  if (!isOwnServer(url) || !document.cookie.includes(`${sessionMark}=`)) return undefined;
  const answer = await ask(url, 'POST');
  return answer?.status === 200 ? answer.text() : undefined;
}

/** Deletes the copy if there is no session. */
export function copySession(url: string, session?: Session): void {
  if (Capacitor.isNativePlatform()) {
    const copied = session
      ? Preferences.set({ key: settingsKey, value: JSON.stringify(session) })
      : Preferences.remove({ key: settingsKey });
    copied.catch((error) => console.warn('The session could not be copied', error));
  } else if (isOwnServer(url)) {
    if (session) void ask(url, 'PUT', { authorization: `Bearer ${session.secret}` });
    else void ask(url, 'DELETE');
  }
}
