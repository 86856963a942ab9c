import type { Backend, SystemNotices } from '../Backend';
import type { KeyValueStorage } from '../storage';
import { answerProvider } from './askProvider';
import { connectHostedBackend } from './HostedBackend';
import { readHostedSettings } from './hostedSettings';

/** Opens the project that this build names. */
export async function openHostedBackend(storage: KeyValueStorage, notices: SystemNotices): Promise<Backend> {
  // The game that asked goes on in its own window; this one closes.
  if (answerProvider()) await new Promise<never>(() => {});
  const settings = readHostedSettings(import.meta.env);
  if (!settings) throw new Error('This build names no hosted project');
  return connectHostedBackend({ settings, storage, notices });
}
