import { attemptIn } from '../attempt';
import type { OpenCommit } from '../documents/Commits';
import type { DueJob } from '../functions/Functions';

/** The robots' next moves with their times. Games and canvases each have plans of their own. */
export interface RobotPlans {
  /** True if plans survive a restart. */
  readonly areKept: boolean;
  /** Returns the planned time in milliseconds; undefined if nothing is planned. */
  timeOf(id: string, documents: OpenCommit): number | undefined;
  plan(id: string, time: number, documents: OpenCommit): void;
  drop(id: string, documents: OpenCommit): void;
  /** Returns the ids whose time has come. */
  due(documents: OpenCommit): readonly string[];
}

/** Keeps the plans in memory, for a backend that is a single process. */
export function plansInMemory(): RobotPlans {
  const times = new Map<string, number>();
  return {
    areKept: false,
    timeOf: (id) => times.get(id),
    plan: (id, time) => void times.set(id, time),
    drop: (id) => void times.delete(id),
    due: ({ now }) => [...times].filter(([, time]) => time <= now.toMillis()).map(([id]) => id),
  };
}

const refreshId = 'refresh';
const refreshTime = 10 * 60_000;

interface PlannedWork {
  readonly name: string;
  readonly plans: RobotPlans;
  act(id: string, documents: OpenCommit): void;
  /** Called at the start and then from time to time, to find work that has no plan. */
  refresh(documents: OpenCommit): void;
}

/** Returns a job that carries out plans as soon as their time has come. */
export function plannedJob({ name, plans, act, refresh }: PlannedWork): DueJob {
  return {
    name,
    everySeconds: 1,
    due: ({ documents }) => {
      const due = plans.due(documents);
      return plans.timeOf(refreshId, documents) === undefined ? [refreshId, ...due] : due;
    },
    run: ({ documents }, id) => {
      const now = documents.now.toMillis();
      const time = plans.timeOf(id, documents) ?? (id === refreshId ? now : Number.POSITIVE_INFINITY);
      if (time > now) return;
      plans.drop(id, documents);
      if (id === refreshId) plans.plan(id, now + refreshTime, documents);
      attemptIn(documents, `${name}: ${id}`, () =>
        id === refreshId ? refresh(documents) : act(id, documents),
      );
    },
  };
}
