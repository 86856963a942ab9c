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

/** The parts of a phone's backend that lead to the project's functions. */
export type HostedPhone = Pick<Backend, 'accounts' | 'documents' | 'functions' | 'files' | 'presence'>;

/** A hosted project in this process: the real packages on both sides, and a stand-in between them. */
export async function startHostedGame({
  rules = allRules,
  kinds = collections,
  topics = allTopics,
  project = {},
  mayRead = () => true,
  clock = Date.now,
}: HostedGameOptions = {}) {
  // Nobody has to look for a cloud around this computer.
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
    /** From now on watches miss what becomes of the document. */
    loseNewsOf: (path: string) => standIn.unheard.add(path),
    /** Counts the documents that the work makes the project read. */
    countReads: async (work: () => Promise<unknown>): Promise<number> => {
      const before = standIn.reads;
      await work();
      return standIn.reads - before;
    },
    /** One more phone, on which somebody is signed in. `carry` brings its requests to the functions and back. */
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
        /** Whoever knows a player's id is that player here. */
        signInWithCredential: ({ token }) => become(token),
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
          setNode: (_path, node) => syncPresence(commits, playerId, node),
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
