import { initializeApp } from 'firebase-admin/app';
import { getFirestore } from 'firebase-admin/firestore';
import { write } from 'firebase-functions/logger';
import { setGlobalOptions } from 'firebase-functions/v2';
import { onValueWritten } from 'firebase-functions/v2/database';
import { onDocumentWritten } from 'firebase-functions/v2/firestore';
import { type CallableRequest, HttpsError, onCall, onRequest } from 'firebase-functions/v2/https';
import { onSchedule } from 'firebase-functions/v2/scheduler';
import { presenceIn } from '../../src/backend/shared/presenceNode';
import type { ErrorText } from '../../src/backend/shared/protocol';
import { collections } from '../../src/records/collections';
import { AccessRules } from '../documents/AccessRules';
import { rules } from '../documents/rules';
import { errorText } from '../errorText';
import { topics } from '../functions';
import { allRobotTopics, withoutRobots } from '../robots';
import { CrashLog } from './CrashLog';
import { contractGame } from './contractGame';
import { firebaseProject } from './firebaseProject';
import { HostedCommits } from './HostedCommits';
import { handlePageRequest } from './handlePageRequest';
import { handlePhoneRequests } from './handlePhoneRequests';
import { runDueJobs } from './runDueJobs';
import { runRobotPlan } from './runRobotPlan';
import { storeFile as store } from './storeFile';
import { syncPresence } from './syncPresence';

/** Entry point for a hosted project, like `main.ts` for the local backend. Built by `npm run hosted`. */

initializeApp(__PLACE__.project);
setGlobalOptions({ region: __PLACE__.region });

const robotTopics = __PLACE__.hasRobots ? allRobotTopics() : withoutRobots();
const game = __PLACE__.isForContract
  ? contractGame
  : { rules, kinds: collections, topics: [...topics, ...robotTopics] };
const commits = new HostedCommits({
  ...game,
  store: getFirestore(),
  project: firebaseProject,
  rules: new AccessRules(game.rules),
  clock: Date.now,
});
/** With this type, the project's log also counts errors whose stack it can't parse. */
const countedError = 'type.googleapis.com/google.devtools.clouderrorreporting.v1beta1.ReportedErrorEvent';
const phones = { enforceAppCheck: __PLACE__.isAttested, timeoutSeconds: 60, memory: '512MiB' } as const;

function playerOf({ auth }: CallableRequest): string {
  if (!auth) throw new HttpsError('unauthenticated', 'Nobody is signed in');
  return auth.uid;
}

/** Returns null after success, or else the error. */
async function answered(work: () => unknown): Promise<ErrorText | null> {
  try {
    await work();
    return null;
  } catch (error) {
    if (error instanceof HttpsError) throw error;
    return errorText(error);
  }
}

/** Processes all writes and calls of phones. */
export const play = onCall(phones, (request) =>
  handlePhoneRequests(commits, playerOf(request), request.data),
);

export const storeFile = onCall(phones, (request) =>
  answered(() => store(commits, playerOf(request), request.data)),
);

const crashes = new CrashLog(
  (message) => write({ severity: 'ERROR', message, '@type': countedError }),
  Date.now,
);

/** Limited to one instance, so that the limits of `CrashLog` apply to all players together. */
export const report = onCall({ ...phones, memory: '256MiB', maxInstances: 1 }, (request) =>
  answered(() => crashes.take(playerOf(request), request.data)),
);

/** Returns the function's own URL for a path; undefined if the request has already come through that. */
function directAddress(path: string): string | undefined {
  const { project, region } = __PLACE__;
  if (!project || process.env.FUNCTIONS_EMULATOR || path.endsWith('&direct')) return undefined;
  return `https://${region}-${project.projectId}.cloudfunctions.net/backend${path}&direct`;
}

/**
 * A copy of all the player's drawings may be large, so it is sent in parts. The game's own URL cuts off responses
 * that take longer than a minute, so such requests are redirected to this function's URL.
 */
export const backend = onRequest({ memory: '1GiB', timeoutSeconds: 540 }, async (request, response) => {
  const asked = { method: request.method, address: request.url, body: request.rawBody?.toString() ?? '' };
  let answer = await handlePageRequest(commits, asked);
  const direct = answer.next && directAddress(request.url);
  if (direct) return void response.redirect(direct);
  response.status(answer.status ?? 200).set({
    'content-type': answer.type ?? 'text/html; charset=utf-8',
    'cache-control': 'no-store',
    ...(answer.next && { 'content-disposition': 'attachment; filename="scrawlix-me-data.json"' }),
  });
  while (answer.next) {
    response.write(answer.body);
    answer = await handlePageRequest(commits, { ...asked, after: answer.next });
    // Breaks off the connection, so that an incomplete copy doesn't look complete.
    if (answer.status) return void response.destroy();
  }
  response.end(answer.body);
});

export const jobs = onSchedule({ schedule: 'every 1 minutes', timeoutSeconds: 540, memory: '512MiB' }, () =>
  runDueJobs(commits),
);

/**
 * Wakes a robot at its planned time. Many instances run at once, since most of the time is spent waiting. Moves on
 * canvases don't come here; they may be up to a minute late.
 */
export const robots = onDocumentWritten(
  { document: 'robots/games/plans/{id}', timeoutSeconds: 120, memory: '512MiB', maxInstances: 20 },
  async ({ params, data }) => {
    const time = data?.after.get('at')?.toMillis();
    if (time !== undefined) await runRobotPlan(commits, String(params.id), time);
  },
);

/** Reads the node itself, since the event may be outdated. */
export const presence = onValueWritten(
  { ref: '/presence/{player}', region: __PLACE__.databaseRegion },
  ({ params, data }) =>
    syncPresence(commits, String(params.player), async () => presenceIn((await data.after.ref.get()).val())),
);
