import { FieldPath } from 'firebase-admin/firestore';
import { Timestamp } from '../../src/backend/Timestamp';
import type { Job } from '../functions/Functions';
import type { HostedCommits } from './HostedCommits';

/** The project's clock is a little early at times. */
const slack = 30;
const portion = 100;

/** Runs what is due, each job in its own transaction. One that fails is tried again at its next time. */
export async function runDueJobs(commits: HostedCommits): Promise<void> {
  for (const job of commits.game.topics.flatMap(({ jobs = [] }) => jobs)) {
    try {
      if (await isDue(commits, job)) await runJob(commits, job);
    } catch (error) {
      console.error(`The job ${job.name} failed`, error);
    }
  }
}

async function isDue(commits: HostedCommits, { name, everySeconds }: Job): Promise<boolean> {
  const { answer } = await commits.run(({ commit }) => {
    const path = ['jobs', name];
    const last = commit.get(path)?.at;
    const isEarly = last instanceof Timestamp && commit.now.seconds - last.seconds < everySeconds - slack;
    if (!isEarly) commit.set(path, { at: commit.now });
    return !isEarly;
  });
  return answer;
}

export async function runJob(commits: HostedCommits, job: Job): Promise<void> {
  if (!job.each) {
    await commits.run(({ commit, functions }) => functions.run(job, commit));
    return;
  }
  const all = commits.game.store.collection(job.each.join('/')).orderBy(FieldPath.documentId()).select();
  for (let last = ''; ; ) {
    const { docs } = await (last ? all.startAfter(last) : all).limit(portion).get();
    const ids = docs.map(({ id }) => id);
    if (ids.length > 0) await commits.run(({ commit, functions }) => functions.run(job, commit, ids));
    if (ids.length < portion) return;
    last = ids.at(-1)!;
  }
}
