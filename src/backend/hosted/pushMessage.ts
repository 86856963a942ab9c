import type { PushMessage } from '../Backend';

/** Where the worker leaves the message whose tap opens the game. */
export const keptMessages = 'messages';
export const openedMessage = '/opened-message';

const textOf = (value: unknown) => (typeof value === 'string' && value ? value : undefined);

/** As the project's message service sends it; whatever is missing or of another kind is left out. */
export function readMessage(sent: unknown): PushMessage {
  const { notification, data } = (sent ?? {}) as { notification?: Partial<PushMessage>; data?: object };
  const [title, body] = [textOf(notification?.title), textOf(notification?.body)];
  const texts = Object.entries(data ?? {}).filter(([, value]) => typeof value === 'string');
  return { ...(title && { title }), ...(body && { body }), data: Object.fromEntries(texts) };
}
