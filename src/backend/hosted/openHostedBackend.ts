import type { Backend, SystemNotifications } from '../Backend';
import type { KeyValueStorage } from '../storage';
import { returnProviderResponse } from './askProvider';
import { connectHostedBackend } from './HostedBackend';
import { readHostedSettings } from './hostedSettings';
import type { Platform } from './Platform';

/** Connects to the project that this build is configured for. */
export async function openHostedBackend(
  storage: KeyValueStorage,
  notices: SystemNotifications,
): Promise<Backend> {
  // This window only returns a sign-in result to the game and closes, so nothing else may start.
  if (returnProviderResponse()) await new Promise<never>(() => {});
  const settings = readHostedSettings(import.meta.env);
  if (!settings) throw new Error('This build names no hosted project');
  return connectHostedBackend({ settings, platform: await loadPlatform(), storage, notices });
}

/** Builds for phones contain only one of them, all other builds only the other. */
async function loadPlatform(): Promise<Platform> {
  if (import.meta.env.MODE === 'phone') return (await import('./shell/shellPlatform')).shellPlatform;
  return (await import('./browserPlatform')).browserPlatform;
}
