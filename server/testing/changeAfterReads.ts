import { vi } from 'vitest';
import type { DocumentPath, Documents } from '../../src/backend/Documents';

/** Makes a change right after each document that a transaction of this phone reads, like somebody who never pauses. */
export function changeAfterReads(documents: Documents, change: () => void): void {
  const run = documents.transaction.bind(documents);
  vi.spyOn(documents, 'transaction').mockImplementation((action, options) =>
    run((transaction) => {
      const get = async (path: DocumentPath) => {
        const found = await transaction.get(path);
        change();
        return found;
      };
      return action({ ...transaction, get });
    }, options),
  );
}
