import { Timestamp } from '../../src/backend/Timestamp';
import type { DueJob, Job } from '../functions/Functions';
import type { HostedCommits } from './HostedCommits';

/** The project's timer may fire a little early, so jobs count as due this many seconds sooner. */
const slack = 30;
/** Milliseconds after which a run stops, so that it doesn't delay the next one, which does the rest. */
const maxMillis = 50_000;
const maxAtOnce = 10;

/** Runs all due jobs in parallel. A job that fails runs again at its next time. */
export async function runDueJobs(commits: HostedCommits): Promise<void> {
  const end = Date.now() + maxMillis;
  const jobs = commits.game.topics.flatMap((topic) => topic.jobs ?? []);
  await Promise.all(
    jobs.map(async (job) => {
      try {
        await runJob(commits, job, end);
      } catch (error) {
        console.error(`The job ${job.name} failed`, error);
      }
    }),
  );
}

/** Runs a job for one of the items that it has reported as due. */
export async function runFor(commits: HostedCommits, job: DueJob, id: string): Promise<void> {
  await commits.run(({ commit, functions }) => job.run(functions.scope(commit), id));
}

async function runJob(commits: HostedCommits, job: Job, end: number): Promise<void> {
  if (job.due) return runWhatIsDue(commits, job, end);
  await commits.run(({ commit, functions }) => {
    const path = ['jobs', job.name];
    const at = commit.get(path)?.at;
    if (at instanceof Timestamp && commit.now.seconds - at.seconds < job.everySeconds - slack) return;
    job.run(functions.scope(commit));
    commit.set(path, { at: commit.now });
  });
}

async function runWhatIsDue(commits: HostedCommits, job: DueJob, end: number): Promise<void> {
  const failed = new Set<string>();
  while (Date.now() < end) {
    const question = await commits.run(({ commit, functions }) => job.due(functions.scope(commit), failed), {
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
