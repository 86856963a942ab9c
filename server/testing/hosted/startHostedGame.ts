import { deleteApp, type FirebaseApp, initializeApp } from 'firebase/app';
import { connectFirestoreEmulator, getFirestore } from 'firebase/firestore';
import { Firestore } from 'firebase-admin/firestore';
import { BehaviorSubject, type Observable } from 'rxjs';
import type { AccountUser, Backend } from '../../../src/backend/Backend';
import {
  type HostedConnection,
  openHostedConnection,
} from '../../../src/backend/hosted/openHostedConnection';
import { randomId, rulesVersion } from '../../../src/backend/shared/protocol';
import { memoryStorage } from '../../../src/backend/storage';
import { collections } from '../../../src/records/collections';
import { AccessRules, type RuleTable } from '../../documents/AccessRules';
import type { StoredKinds } from '../../documents/DocumentStore';
import { rules as allRules } from '../../documents/rules';
import { topics as allTopics } from '../../functions';
import type { FunctionTopic } from '../../functions/Functions';
import { HostedCommits } from '../../hosted/HostedCommits';
import { handlePhoneRequests } from '../../hosted/handlePhoneRequests';
import type { Project } from '../../hosted/Project';
import { storeFile } from '../../hosted/storeFile';
import { syncPresence } from '../../hosted/syncPresence';
import { StandInProject } from './StandInProject';

export interface HostedGameOptions {
  readonly rules?: RuleTable;
  readonly kinds?: StoredKinds;
  readonly topics?: readonly FunctionTopic[];
  readonly project?: Partial<Project>;
  readonly mayRead?: (path: string) => boolean;
  readonly clock?: () => number;
}

/** The services of a phone that use the project's functions. */
export type HostedPhone = Pick<Backend, 'accounts' | 'documents' | 'functions' | 'files' | 'presence'>;

/**
 * Starts a hosted project in this process: the real packages for phones and functions, with a simulated database
 * between them.
 */
export async function startHostedGame({
  rules = allRules,
  kinds = collections,
  topics = allTopics,
  project = {},
  mayRead = () => true,
  clock = Date.now,
}: HostedGameOptions = {}) {
  // Otherwise the package looks for a cloud server around this computer.
  process.env.METADATA_SERVER_DETECTION = 'none';
  const standIn = new StandInProject({ kinds, mayRead });
  const port = await standIn.start();
  const store = new Firestore({ projectId: 'demo', host: `127.0.0.1:${port}`, ssl: false });
  const commits = new HostedCommits({
    store,
    project: { notify: async () => {}, publish: async () => {}, ...project } as Project,
    kinds,
    rules: new AccessRules(rules),
    topics,
    clock,
  });
  const apps: FirebaseApp[] = [];
  const lines: Array<{ close(): void }> = [];
  return {
    commits,
    /** Stops sending changes of this document to watches. */
    loseNewsOf: (path: string) => standIn.unheard.add(path),
    /** Returns the number of documents that the project reads during `work`. */
    countReads: async (work: () => Promise<unknown>): Promise<number> => {
      const before = standIn.reads;
      await work();
      return standIn.reads - before;
    },
    /**
     * Connects another phone with a signed-in player. `carry` delivers its requests to the functions, and may delay
     * or lose them.
     */
    connect(playerId = randomId(28), carry = (work: () => Promise<string[]>) => work()): HostedPhone {
      const app = initializeApp({ projectId: 'demo' }, randomId());
      apps.push(app);
      const phoneStore = getFirestore(app);
      connectFirestoreEmulator(phoneStore, '127.0.0.1', port);
      const users = new BehaviorSubject<AccountUser>({ uid: playerId, email: '', providerId: 'anonymous' });
      const become = async (uid: string) => {
        users.next({ ...users.value, uid });
        return { ...users.value, isNew: false };
      };
      const accounts = {
        get currentUser() {
          return users.value;
        },
        users: users as Observable<AccountUser>,
        signInAnonymously: () => become(randomId(28)),
        /** Here the token is just the player's id. */
        signInWithCredential: ({ token }) => become(token),
        friendIds: async () => [],
        signOut: async () => {
          await connection.settled();
          await become('');
        },
      } as Partial<Backend['accounts']> as Backend['accounts'];
      const playerNow = () => users.value.uid;
      const connection: HostedConnection = openHostedConnection({
        accounts,
        storage: memoryStorage(),
        store: phoneStore,
        send: (requests, isAgain) =>
          carry(() =>
            handlePhoneRequests(commits, playerNow(), { version: rulesVersion, requests, isAgain }),
          ),
      });
      lines.push(connection);
      return {
        accounts,
        documents: connection.documents,
        functions: connection.functions,
        files: {
          upload: (path, bytes, meta) =>
            storeFile(commits, playerId, { path, ...meta, bytes: Buffer.from(bytes).toString('base64') }),
          downloadUrl: async (path) => path,
        },
        presence: {
          setNode: (_path, node) => syncPresence(commits, playerId, async () => node),
          onDisconnectUpdate: async () => {},
          watchNode: () => () => {},
          connected: new BehaviorSubject(true),
        } as Partial<Backend['presence']> as Backend['presence'],
      };
    },
    async close(): Promise<void> {
      for (const line of lines) line.close();
      await Promise.all(apps.map(deleteApp));
      await store.terminate();
      standIn.stop();
    },
  };
}
