import type { RunningServer } from '../main';

type Kept = Record<'documents' | 'queries', ReadonlyMap<string, ReadonlySet<unknown>>>;

/** Returns how many watches the server keeps for all phones: of one document, or of everything. */
export function countWatches({ services }: Pick<RunningServer, 'services'>, document?: string): number {
  const { documents, queries } = (services.live as unknown as { watches: Kept }).watches;
  if (document) return documents.get(document)?.size ?? 0;
  return [documents, queries]
    .flatMap((watches) => [...watches.values()])
    .reduce((sum, { size }) => sum + size, 0);
}
