import type { PushMessage } from './Backend';

/** Cache in which the service worker saves the message that opens the game. */
export const keptMessages = 'messages';
export const openedMessage = '/opened-message';

const textOf = (value: unknown) => (typeof value === 'string' && value ? value : undefined);

/** Reads a message of the project's push service. Missing and invalid parts are left out. */
export function readMessage(sent: unknown): PushMessage {
  const { notification, data } = (sent ?? {}) as { notification?: Partial<PushMessage>; data?: object };
  const [title, body] = [textOf(notification?.title), textOf(notification?.body)];
  const texts = Object.entries(data ?? {}).filter(([, value]) => typeof value === 'string');
  return { ...(title && { title }), ...(body && { body }), data: Object.fromEntries(texts) };
}
