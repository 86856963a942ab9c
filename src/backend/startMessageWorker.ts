import workerAddress from './messageWorker?worker&url';

/**
 * Starts the browser's service worker for notifications. Resolves once it is active, since before that it can neither
 * show notifications nor subscribe to push messages.
 */
export async function startMessageWorker(): Promise<ServiceWorkerRegistration> {
  const registration = await navigator.serviceWorker.register(workerAddress);
  const coming = registration.installing ?? registration.waiting;
  if (registration.active || !coming) return registration;
  await new Promise<void>((resolve) => {
    coming.addEventListener('statechange', () => {
      if (['activated', 'redundant'].includes(coming.state)) resolve();
    });
  });
  return registration;
}
