import type { Backend } from '../backend/Backend';
import { recallSession } from '../backend/local/LocalAccounts';
import { connectLocalBackend } from '../backend/local/LocalBackend';
import { browserStorage } from '../backend/storage';
import { systemNotifications } from '../device/systemNotifications';
import { settings } from '../settings';

/** The only place that chooses the backend. A build contains only the chosen one. */
export async function connectBackend(): Promise<Backend> {
  const storage = browserStorage();
  if (__HOSTED__) {
    const { openHostedBackend } = await import('../backend/hosted/openHostedBackend');
    return openHostedBackend(storage, systemNotifications);
  }
  await recallSession(settings.backendUrl, storage);
  return connectLocalBackend({ url: settings.backendUrl, storage, notices: systemNotifications });
}
