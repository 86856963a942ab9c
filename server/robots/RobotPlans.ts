import { Timestamp } from '../../src/backend/Timestamp';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { where } from '../../src/records/where';
import { minute } from '../../src/state/durations';
import type { OpenCommit } from '../documents/Commits';
import { dueIds } from '../functions/dueIds';
import type { DueJob } from '../functions/Functions';

/** Milliseconds after which a move that has failed is tried again. */
const retryTime = 10 * minute;

/** The robots' next moves with their times, stored as documents. Games and canvases each have plans of their own. */
export class RobotPlans {
  constructor(private readonly name: 'games' | 'canvases') {}

  /** Returns the planned time in milliseconds; undefined if nothing is planned. */
  timeOf(id: string, documents: OpenCommit): number | undefined {
    const at = documents.get(this.path(id))?.at;
    return at instanceof Timestamp ? at.toMillis() : undefined;
  }

  plan(id: string, time: number, documents: OpenCommit): void {
    documents.set(this.path(id), { at: Timestamp.fromMillis(time) });
  }

  drop(id: string, documents: OpenCommit): void {
    documents.delete(this.path(id));
  }

  /** Returns a job that makes each move when its time has come. */
  job(name: string, act: (id: string, documents: OpenCommit) => void): DueJob {
    return {
      name,
      everySeconds: 1,
      due: ({ documents }, failed) =>
        dueIds(
          documents,
          collectionPath('robots/plans', this.name),
          where('robots/plans', 'at', '<=', documents.now),
          failed,
        ),
      run: ({ documents }, id) => {
        const now = documents.now.toMillis();
        if ((this.timeOf(id, documents) ?? Number.POSITIVE_INFINITY) > now) return;
        this.drop(id, documents);
        const isMade = documents.attempt(`${name}: ${id}`, () => act(id, documents));
        if (!isMade) this.plan(id, now + retryTime, documents);
      },
    };
  }

  private path(id: string) {
    return documentPath('robots/plans', this.name, id);
  }
}
