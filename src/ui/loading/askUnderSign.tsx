import { AppPopup } from '../overlays/AppPopup';
import { showPopup } from '../overlays/showPopup';
import { askOnce } from './askOnce';
import { LoadingSpinner } from './LoadingSpinner';
import { showWaiting } from './showWaiting';

/** Milliseconds after which the player may go on without the result. Most errors arrive sooner. */
const goOnDelay = 12_000;

interface Asked<Answer, Result> {
  /** Name of the request. Only one request of a name is sent at a time. */
  readonly what: string;
  /** Left out where the page itself shows that it is waiting. */
  readonly message?: string;
  readonly ask: () => Promise<Answer>;
  /** Called once with the result, however late: the player may be on any page by then. */
  readonly take: (answer: Answer) => Result;
}

/**
 * Sends a request to the backend and shows that it is pending. When that takes long, the player may go on without the
 * result, and this resolves with undefined. Undefined never means that the request has failed.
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
    }, goOnDelay);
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
      message="It happens once or not at all, even on a bad connection. You can go on meanwhile."
      buttonLabel="GO ON"
      buttonWidth={260}
      height={240}
    />,
  );
