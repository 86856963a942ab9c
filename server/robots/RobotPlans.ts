import { attemptIn } from '../attempt';
import type { OpenCommit } from '../documents/Commits';
import type { DueJob } from '../functions/Functions';

/** What robots are going to do, and when. Each kind of work has plans of its own. */
export interface RobotPlans {
  /** Whether they outlive the program. */
  readonly areKept: boolean;
  /** In milliseconds; undefined for what is not planned. */
  timeOf(id: string, documents: OpenCommit): number | undefined;
  plan(id: string, time: number, documents: OpenCommit): void;
  drop(id: string, documents: OpenCommit): void;
  /** Whose time has come. */
  due(documents: OpenCommit): readonly string[];
}

/** For a backend that is one program. */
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
  /** Runs first of all and again from time to time, for what no plan says. */
  refresh(documents: OpenCommit): void;
}

/** Does what robots have planned as soon as its time has come. */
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
