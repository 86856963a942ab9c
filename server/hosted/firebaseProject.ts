import { getAuth, type UserRecord } from 'firebase-admin/auth';
import { getDatabase } from 'firebase-admin/database';
import { getFirestore } from 'firebase-admin/firestore';
import { getMessaging } from 'firebase-admin/messaging';
import { getRemoteConfig } from 'firebase-admin/remote-config';
import { getStorage } from 'firebase-admin/storage';
import type { ProviderId } from '../../src/backend/Backend';
import type { AccountCopy, Project } from './Project';

/** Most accounts that the project finds with one request. */
const maxAccounts = 100;
const ours = 'Kept up to date by the game';

const isMissing = (error: unknown) => (error as { code?: unknown }).code === 'auth/user-not-found';

function accountOf({ uid, email = '', displayName, photoURL, providerData }: UserRecord): AccountCopy {
  return {
    uid,
    email,
    providerId: (providerData[0]?.providerId ?? 'anonymous') as ProviderId,
    ...(displayName && { displayName }),
    ...(photoURL && { photo: photoURL }),
    identities: providerData.map((known) => ({
      provider: known.providerId,
      subject: known.uid,
      name: known.displayName ?? '',
      friends: [],
    })),
  };
}

/**
 * Settles when the last change of the configuration is done. Jobs publish at the same time, and the project refuses a
 * change that is based on an older state.
 */
let lastPublished: Promise<unknown> = Promise.resolve();

async function publish(values: Readonly<Record<string, unknown>>): Promise<void> {
  const config = getRemoteConfig();
  const template = await config.getTemplate();
  let isNew = false;
  for (const [key, value] of Object.entries(values)) {
    const text = typeof value === 'string' ? value : JSON.stringify(value);
    const known = template.parameters[key];
    const isSame = known?.defaultValue && 'value' in known.defaultValue && known.defaultValue.value === text;
    // Values that an operator has set are never overwritten.
    if (isSame || (known && known.description !== ours)) continue;
    template.parameters[key] = { defaultValue: { value: text }, description: ours };
    isNew = true;
  }
  if (isNew) await config.publishTemplate(template);
}

/** The services of the project that the functions run in. */
export const firebaseProject: Project = {
  playersOf: async (provider, subjects) => {
    const players: Record<string, string> = {};
    for (let at = 0; at < subjects.length; at += maxAccounts) {
      const asked = subjects.slice(at, at + maxAccounts);
      const { users } = await getAuth().getUsers(
        asked.map((providerUid) => ({ providerId: provider, providerUid })),
      );
      for (const { uid, providerData } of users) {
        const known = providerData.find(({ providerId }) => providerId === provider);
        if (known) players[known.uid] = uid;
      }
    }
    return players;
  },
  copyOf: async (playerId) => accountOf(await getAuth().getUser(playerId)),
  deleteAccount: async (playerId) => {
    await getAuth()
      .deleteUser(playerId)
      .catch((error) => {
        if (!isMissing(error)) throw error;
      });
  },
  dismiss: async (playerId) => {
    await getDatabase().ref(`presence/${playerId}`).remove();
  },
  notify: async (playerId, { title, body, data }) => {
    const { docs } = await getFirestore().collection('push_tokens').where('playerId', '==', playerId).get();
    if (docs.length === 0) return;
    const tokens = docs.map((phone) => String(phone.get('token')));
    const tag = data.gameId ?? data.groupId;
    const { responses } = await getMessaging().sendEachForMulticast({
      tokens,
      notification: { title, body },
      data: { ...data },
      // Each notice replaces the previous one about the same game, as every turn causes two.
      ...(tag && { android: { notification: { tag } }, apns: { headers: { 'apns-collapse-id': tag } } }),
    });
    // Phones that no longer have the game.
    const gone = responses.flatMap(({ error }, at) =>
      error?.code === 'messaging/registration-token-not-registered' ? [docs[at]!] : [],
    );
    await Promise.all(gone.map((phone) => phone.ref.delete()));
  },
  publish: (values) => {
    const done = lastPublished.then(() => publish(values));
    lastPublished = done.catch(() => {});
    return done;
  },
  storeFile: async (path, key, { bytes, contentType, cacheControl }) => {
    await getStorage()
      .bucket()
      .file(path)
      .save(Buffer.from(bytes), {
        resumable: false,
        metadata: { contentType, cacheControl, metadata: { firebaseStorageDownloadTokens: key } },
      });
  },
  removeFile: async (path) => {
    await getStorage().bucket().file(path).delete({ ignoreNotFound: true });
  },
  addressOf: (path, key) => {
    const place = `${getStorage().bucket().name}/o/${encodeURIComponent(path)}`;
    return `https://firebasestorage.googleapis.com/v0/b/${place}?alt=media&token=${key}`;
  },
};
