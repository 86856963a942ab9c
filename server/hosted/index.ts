import { initializeApp } from 'firebase-admin/app';
import { getFirestore } from 'firebase-admin/firestore';
import { setGlobalOptions } from 'firebase-functions/v2';
import { onValueWritten } from 'firebase-functions/v2/database';
import { type CallableRequest, HttpsError, onCall, onRequest } from 'firebase-functions/v2/https';
import { onSchedule } from 'firebase-functions/v2/scheduler';
import { presenceIn } from '../../src/backend/shared/presenceNode';
import { collections } from '../../src/records/collections';
import { AccessRules } from '../documents/AccessRules';
import { rules } from '../documents/rules';
import { errorText } from '../errorText';
import { topics } from '../functions';
import { answerPage } from './answerPage';
import { answerPhone } from './answerPhone';
import { contractGame } from './contractGame';
import { firebaseProject } from './firebaseProject';
import { HostedCommits } from './HostedCommits';
import { keepPresence } from './keepPresence';
import { runDueJobs } from './runDueJobs';
import { storeFile as store } from './storeFile';

/** The functions of a hosted project: what `main.ts` is to the local backend. `npm run hosted` makes them ready. */

initializeApp();
setGlobalOptions({ region: __PLACE__.region });

const game = __PLACE__.isForContract ? contractGame : { rules, kinds: collections, topics };
const commits = new HostedCommits({
  ...game,
  store: getFirestore(),
  project: firebaseProject,
  rules: new AccessRules(game.rules),
  clock: Date.now,
});
const phones = { enforceAppCheck: __PLACE__.isAttested, timeoutSeconds: 60, memory: '512MiB' } as const;

function playerOf({ auth }: CallableRequest): string {
  if (!auth) throw new HttpsError('unauthenticated', 'Nobody is signed in');
  return auth.uid;
}

/** All that phones write and call. */
export const play = onCall(phones, (request) => answerPhone(commits, playerOf(request), request.data));

export const storeFile = onCall(phones, async (request) => {
  try {
    await store(commits, playerOf(request), request.data);
    return null;
  } catch (error) {
    if (error instanceof HttpsError) throw error;
    return errorText(error);
  }
});

/** A copy of all that a player has drawn may be large. */
export const backend = onRequest({ memory: '1GiB' }, async (request, response) => {
  const body = request.rawBody?.toString() ?? '';
  const answer = await answerPage(commits, { method: request.method, address: request.url, body });
  response
    .status(answer.status ?? 200)
    .set({ 'content-type': answer.type ?? 'text/html; charset=utf-8', 'cache-control': 'no-store' })
    .send(answer.body);
});

export const jobs = onSchedule({ schedule: 'every 1 minutes', timeoutSeconds: 540, memory: '512MiB' }, () =>
  runDueJobs(commits),
);

/** The event may be late: what counts is how the node is now. */
export const presence = onValueWritten(
  { ref: '/presence/{player}', region: __PLACE__.databaseRegion },
  async ({ params, data }) => {
    const node = await data.after.ref.get();
    await keepPresence(commits, String(params.player), presenceIn(node.val()));
  },
);
