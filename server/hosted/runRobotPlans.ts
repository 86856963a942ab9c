import { setTimeout } from 'node:timers/promises';
import type { HostedCommits } from './HostedCommits';
import { runDueJobs } from './runDueJobs';

/** What robots plan for later than this is left to the jobs of its minute. */
const soon = 60;

/** Robots act at the time that they have planned: nobody who looks for a match waits for the next minute. */
export async function runRobotPlans(commits: HostedCommits, time: number): Promise<void> {
  // Plans are looked for by the second.
  const wait = 1000 * Math.ceil(time / 1000) - commits.game.clock();
  if (wait >= 1000 * soon) return;
  await setTimeout(wait);
  await runDueJobs(commits, soon);
}
