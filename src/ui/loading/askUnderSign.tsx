import { AppPopup } from '../overlays/AppPopup';
import { showPopup } from '../overlays/showPopup';
import { askOnce } from './askOnce';
import { LoadingSpinner } from './LoadingSpinner';
import { showWaiting } from './showWaiting';

/** Nobody has to wait longer. Most of what fails has been told by then. */
const longestWait = 12_000;

interface Asked<Answer, Result> {
  /** The same is never asked for twice at a time. */
  readonly what: string;
  /** Missing where the page itself shows that it waits. */
  readonly message?: string;
  readonly ask: () => Promise<Answer>;
  /** Hears the answer once, however late; the player may be anywhere by then. */
  readonly take: (answer: Answer) => Result;
}

/**
 * Asks the backend for something, under a sign that the answer is still out. When that takes long, the player may go
 * on without it: then this resolves with undefined. It never means that it has failed.
 */
export async function askUnderSign<Answer, Result>({
  what,
  message,
  ask,
  take,
}: Asked<Answer, Result>): Promise<Result | undefined> {
  const answer = askOnce(what, ask);
  const waiting = message === undefined ? undefined : showWaiting(message);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let offer: ReturnType<typeof offerToGoOn> | undefined;
  const leaves = new Promise<void>((resolve) => {
    timer = setTimeout(() => {
      offer = offerToGoOn();
      void offer.closed.then(() => resolve());
    }, longestWait);
  });
  const taken = answer.then(take);
  try {
    return await Promise.race([taken, leaves.then(() => undefined)]);
  } finally {
    clearTimeout(timer);
    offer?.close();
    waiting?.close();
  }
}

const offerToGoOn = () =>
  showPopup(
    <AppPopup
      topView={<LoadingSpinner size={60} />}
      title="No answer yet"
      message="It happens once or not at all, whatever your line does. You can go on meanwhile."
      buttonLabel="GO ON"
      buttonWidth={260}
      height={240}
    />,
  );
