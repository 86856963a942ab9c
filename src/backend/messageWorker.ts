import { keptMessages, openedMessage, readMessage } from './pushMessage';

/**
 * Service worker for push messages, which also runs while the game is closed. A visible game gets the message itself;
 * otherwise a notification appears. If the player taps that while the game is closed, the message is saved until the
 * game has opened.
 */

interface WindowClient {
  readonly visibilityState: string;
  postMessage(message: unknown): void;
  focus(): Promise<unknown>;
}

/** The part of a service worker's global scope that is used here. */
interface WorkerScope {
  readonly registration: ServiceWorkerRegistration;
  readonly clients: {
    matchAll(options: { type: 'window'; includeUncontrolled: true }): Promise<readonly WindowClient[]>;
    openWindow(address: string): Promise<unknown>;
  };
  addEventListener(type: 'push', listener: (event: WorkerEvent & PushedData) => void): void;
  addEventListener(type: 'notificationclick', listener: (event: WorkerEvent & TappedNotice) => void): void;
}
interface WorkerEvent {
  waitUntil(done: Promise<unknown>): void;
}
interface PushedData {
  readonly data: { json(): unknown } | null;
}
interface TappedNotice {
  readonly notification: Notification;
}

const scope = globalThis as unknown as WorkerScope;
const windows = () => scope.clients.matchAll({ type: 'window', includeUncontrolled: true });

async function take(sent: unknown): Promise<void> {
  const seen = (await windows()).filter(({ visibilityState }) => visibilityState === 'visible');
  for (const game of seen) game.postMessage(sent);
  if (seen.length > 0) return;
  const { title = 'Scrawlix Me', body, data } = readMessage(sent);
  // Replaces the previous notice about the same game, and sounds again.
  const tag = data.gameId ?? data.groupId;
  await scope.registration.showNotification(title, { body, data: sent, ...(tag && { tag, renotify: true }) });
}

async function open(sent: unknown): Promise<void> {
  const [game] = await windows();
  if (game) return void (await game.focus());
  const kept = await caches.open(keptMessages);
  await kept.put(openedMessage, new Response(JSON.stringify(sent)));
  await scope.clients.openWindow('/');
}

scope.addEventListener('push', (event) => event.waitUntil(take(event.data?.json())));
scope.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(open(event.notification.data));
});
