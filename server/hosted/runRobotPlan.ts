import { setTimeout } from 'node:timers/promises';
import { answeringPlayers } from '../robots/robotGamePlay';
import type { HostedCommits } from './HostedCommits';
import { runFor } from './runDueJobs';

/** What robots plan for later than this is left to the jobs of its minute. */
const maxWait = 60_000;

/** Robots act at the time that they have planned: nobody who looks for a match waits for the next minute. */
export async function runRobotPlan(commits: HostedCommits, id: string, time: number): Promise<void> {
  const wait = time - commits.game.clock();
  if (wait >= maxWait) return;
  await setTimeout(wait);
  const job = commits.game.topics
    .flatMap(({ jobs = [] }) => jobs)
    .find(({ name }) => name === answeringPlayers);
  if (job?.due) await runFor(commits, job, id);
}
