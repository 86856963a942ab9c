import { FieldPath } from 'firebase-admin/firestore';
import { Timestamp } from '../../src/backend/Timestamp';
import type { Job } from '../functions/Functions';
import type { HostedCommits } from './HostedCommits';

/** How often the project looks for jobs. Its clock is a little early at times. */
const rhythm = 60;
const slack = 30;
/** A job that has not gone on for so long was ended in the middle. */
const stalledAfter = 5 * 60;
const portion = 100;

/**
 * Runs what is due, each job in its own transaction. One that fails is tried again at its next time. `pause` names the
 * seconds that only rarer jobs have in between: those are left out.
 */
export async function runDueJobs(commits: HostedCommits, pause = Number.POSITIVE_INFINITY): Promise<void> {
  for (const job of commits.game.topics.flatMap(({ jobs = [] }) => jobs)) {
    if (job.everySeconds >= pause) continue;
    try {
      if (await isDue(commits, job)) await runJob(commits, job);
    } catch (error) {
      console.error(`The job ${job.name} failed`, error);
    }
  }
}

async function isDue(commits: HostedCommits, { name, everySeconds }: Job): Promise<boolean> {
  if (everySeconds < rhythm) return true;
  const { answer } = await commits.run(({ commit }) => {
    const path = ['jobs', name];
    const { at, after = '' } = commit.get(path) ?? {};
    const wait = after ? stalledAfter : everySeconds - slack;
    const isEarly = at instanceof Timestamp && commit.now.seconds - at.seconds < wait;
    if (!isEarly) commit.set(path, { at: commit.now, after });
    return !isEarly;
  });
  return answer;
}

async function runJob(commits: HostedCommits, job: Job): Promise<void> {
  if (!job.each) {
    // What should run more often does so now, as long as it finds something to do.
    for (let left = rhythm; left > 0; left -= job.everySeconds) {
      const { isStored } = await commits.run(({ commit, functions }) => functions.run(job, commit));
      if (!isStored) return;
    }
    return;
  }
  const path = ['jobs', job.name];
  const all = commits.game.store.collection(job.each.join('/')).orderBy(FieldPath.documentId()).select();
  let { answer: after } = await commits.run(({ commit }) => String(commit.get(path)?.after ?? ''));
  do {
    const { docs } = await (after ? all.startAfter(after) : all).limit(portion).get();
    const ids = docs.map(({ id }) => id);
    after = ids.length < portion ? '' : ids.at(-1)!;
    await commits.run(({ commit, functions }) => {
      functions.run(job, commit, ids);
      commit.set(path, { at: commit.now, after });
    });
  } while (after);
}
