import { deleteApp, type FirebaseApp, initializeApp } from 'firebase/app';
import { connectFirestoreEmulator, getFirestore } from 'firebase/firestore';
import { afterAll } from 'vitest';
import { documentsContract } from '../contract/documentsContract';
import { HostedDocuments } from './HostedDocuments';
import { StandInProject } from './testing/StandInProject';

const project = new StandInProject();
const apps: FirebaseApp[] = [];
afterAll(async () => {
  await Promise.all(apps.map(deleteApp));
  project.stop();
});

documentsContract({
  start: async () => {
    const port = await project.start();
    const connect = (name: string) => {
      const app = initializeApp({ projectId: 'demo' }, name);
      apps.push(app);
      const store = getFirestore(app);
      connectFirestoreEmulator(store, '127.0.0.1', port);
      return { documents: new HostedDocuments(store, () => name) };
    };
    return [connect('alice'), connect('bob')];
  },
  finestTime: 345_678_000,
  showsLater: true,
  counts: 100,
});
