import type { Backend, SystemNotifications } from '../Backend';
import type { KeyValueStorage } from '../storage';
import { returnProviderResponse } from './askProvider';
import { connectHostedBackend } from './HostedBackend';
import { readHostedSettings } from './hostedSettings';
import type { Platform } from './Platform';

/** Opens the project that this build names. */
export async function openHostedBackend(
  storage: KeyValueStorage,
  notices: SystemNotifications,
): Promise<Backend> {
  // The game that asked goes on in its own window; this one closes.
  if (returnProviderResponse()) await new Promise<never>(() => {});
  const settings = readHostedSettings(import.meta.env);
  if (!settings) throw new Error('This build names no hosted project');
  return connectHostedBackend({ settings, platform: await loadPlatform(), storage, notices });
}

/** Builds for phones carry the one, and all others the other. */
async function loadPlatform(): Promise<Platform> {
  if (import.meta.env.MODE === 'phone') return (await import('./shell/shellPlatform')).shellPlatform;
  return (await import('./browserPlatform')).browserPlatform;
}
