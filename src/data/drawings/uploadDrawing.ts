import type { AnyFields, Documents, WriteMap } from '../../backend/Documents';
import { documentPath } from '../../records/documentPath';

interface Sent {
  /** Missing outside of groups. */
  readonly turn: unknown;
  readonly stored: Promise<void>;
}

/** The drawings that were sent, by the signal that takes them back. */
const sent = new WeakMap<AbortSignal, Sent>();

/**
 * Sends a drawing to the backend, which the phone has saved with the move. With the same signal, one that is still on its
 * way isn't sent again, unless for another turn: on a slow connection, each further copy would hold up whatever follows.
 */
export function uploadDrawing(
  documents: Documents,
  id: string,
  drawing: WriteMap,
  signal?: AbortSignal,
): Promise<void> {
  const turn = drawing.tts;
  const earlier = signal && sent.get(signal);
  if (earlier && earlier.turn === turn) return earlier.stored;
  const stored = documents.transaction(
    async (transaction) => void transaction.set<AnyFields>(documentPath('drawings_v3', id), drawing),
    // A drawing for a group is the whole move. Saved as a request, it's also sent if a guest signs out in another tab.
    { signal, isRepeated: turn === undefined },
  );
  if (signal) {
    sent.set(signal, { turn, stored });
    stored.catch(() => sent.delete(signal));
  }
  return stored;
}
