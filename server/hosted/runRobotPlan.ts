import { setTimeout } from 'node:timers/promises';
import { answeringPlayers } from '../robots/robotGamePlay';
import type { HostedCommits } from './HostedCommits';
import { runFor } from './runDueJobs';

/** Milliseconds. Plans that are further ahead are left to the job that runs every minute. */
const maxWait = 60_000;

/**
 * Waits for the planned time and runs the plan, so that a player who looks for a match doesn't wait for the next
 * minute.
 */
export async function runRobotPlan(commits: HostedCommits, id: string, time: number): Promise<void> {
  const timeLeft = () => time - commits.game.clock();
  if (timeLeft() >= maxWait) return;
  // A timer that begins while the computer is busy ends a few milliseconds early, when the plan isn't due yet.
  while (timeLeft() > 0) await setTimeout(timeLeft());
  const job = commits.game.topics
    .flatMap(({ jobs = [] }) => jobs)
    .find(({ name }) => name === answeringPlayers);
  if (job?.due) await runFor(commits, job, id);
}
