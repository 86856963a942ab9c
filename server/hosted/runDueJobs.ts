import { FieldPath } from 'firebase-admin/firestore';
import { Timestamp } from '../../src/backend/Timestamp';
import type { DueJob, Job } from '../functions/Functions';
import type { HostedCommits } from './HostedCommits';

/**
 * Seconds between two runs. The project's timer may fire a little early, so jobs count as due `slack` seconds sooner.
 */
const runInterval = 60;
const slack = 30;
/** Milliseconds after which a run stops, so that it doesn't delay the next one, which does the rest. */
const maxMillis = 50_000;
const portion = 100;
const maxAtOnce = 10;

/** Runs all due jobs in parallel. A job that fails runs again at its next time. */
export async function runDueJobs(commits: HostedCommits): Promise<void> {
  const end = Date.now() + maxMillis;
  const jobs = commits.game.topics.flatMap((topic) => topic.jobs ?? []);
  await Promise.all(
    jobs.map(async (job) => {
      try {
        if (await isDue(commits, job)) await runJob(commits, job, end);
      } catch (error) {
        console.error(`The job ${job.name} failed`, error);
      }
    }),
  );
}

/** Runs a job for one of the ids that it has reported as due. */
export async function runFor(commits: HostedCommits, job: DueJob, id: string): Promise<void> {
  await commits.run(({ commit, functions }) => functions.run(job, commit, [id]));
}

async function isDue(commits: HostedCommits, { name, everySeconds }: Job): Promise<boolean> {
  if (everySeconds < runInterval) return true;
  const { answer } = await commits.run(({ commit }) => {
    const path = ['jobs', name];
    const { at, after = '' } = commit.get(path) ?? {};
    // A job that was interrupted continues at once.
    const isEarly =
      !after && at instanceof Timestamp && commit.now.seconds - at.seconds < everySeconds - slack;
    if (!isEarly) commit.set(path, { at: commit.now, after });
    return !isEarly;
  });
  return answer;
}

async function runJob(commits: HostedCommits, job: Job, end: number): Promise<void> {
  if (job.due) return runWhatIsDue(commits, job, end);
  if (job.each) return runForDocuments(commits, job, end);
  // Jobs that should run more often are repeated now, as long as they change something.
  for (let left = runInterval; left > 0 && Date.now() < end; left -= job.everySeconds) {
    const { isStored } = await commits.run(({ commit, functions }) => functions.run(job, commit));
    if (!isStored) return;
  }
}

async function runWhatIsDue(commits: HostedCommits, job: DueJob, end: number): Promise<void> {
  const failed = new Set<string>();
  while (Date.now() < end) {
    const question = await commits.run(({ commit, functions }) => functions.due(job, commit), {
      isQuestion: true,
    });
    const ids = question.answer.filter((id) => !failed.has(id));
    if (ids.length === 0) return;
    const work = async () => {
      for (let id = ids.pop(); id !== undefined && Date.now() < end; id = ids.pop()) {
        try {
          await runFor(commits, job, id);
        } catch (error) {
          failed.add(id);
          console.error(`The job ${job.name} failed for ${id}`, error);
        }
      }
    };
    await Promise.all(Array.from({ length: maxAtOnce }, work));
  }
}

async function runForDocuments(
  commits: HostedCommits,
  job: Extract<Job, { readonly each: object }>,
  end: number,
): Promise<void> {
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
  } while (after && Date.now() < end);
}
