const sending = new Map<string, Promise<unknown>>();

/** Remembers that the move of a game, which an earlier run of the app has saved, is being sent. */
export function noteMove(gameId: string, sent: Promise<unknown>): void {
  sending.set(gameId, sent);
  const end = () => void sending.delete(gameId);
  sent.then(end, end);
}

/** Resolves to true when the move of this game that is being sent has arrived; at once if there is none. */
export async function moveArrives(gameId: string): Promise<true> {
  await sending.get(gameId);
  return true;
}
