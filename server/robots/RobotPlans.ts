import type { OpenCommit } from '../documents/Commits';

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
