import { Timestamp } from '../../src/backend/Timestamp';
import type { RobotPlans } from '../robots/RobotPlans';

const maxAtOnce = 100;

/**
 * Stores plans as documents, since a hosted project runs many short-lived processes: one makes a plan, another
 * carries it out.
 */
export function storedPlans(name: string): RobotPlans {
  const collection = ['robots', name, 'plans'];
  const path = (id: string) => [...collection, id];
  return {
    areKept: true,
    timeOf: (id, documents) => {
      const at = documents.get(path(id))?.at;
      return at instanceof Timestamp ? at.toMillis() : undefined;
    },
    plan: (id, time, documents) => documents.set(path(id), { at: Timestamp.fromMillis(time) }),
    drop: (id, documents) => documents.delete(path(id)),
    due: (documents) => {
      const where = [{ field: ['at'], is: '<=', value: documents.now }] as const;
      return documents
        .query({ collection, where, orderBy: [{ field: ['at'] }], limit: maxAtOnce })
        .map(({ id }) => id);
    },
  };
}
