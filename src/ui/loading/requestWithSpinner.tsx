import { appNavigator } from '../navigation/Navigator';
import { AppPopup } from '../overlays/AppPopup';
import { showPopup } from '../overlays/showPopup';
import { LoadingSpinner } from './LoadingSpinner';
import { requestOnce } from './requestOnce';
import { showWaiting } from './showWaiting';

/** Milliseconds after which the player may go on without the result. Most errors arrive sooner. */
const goOnDelay = 12_000;
/** The latest call for each request. Players who have gone on may ask again while it is still pending. */
const latest = new Map<string, symbol>();

interface RequestWithSpinner<Answer, Result> {
  /** Name of the request. Only one request of a name is sent at a time. */
  readonly name: string;
  /** Left out where the page itself shows that it is waiting. */
  readonly message?: string;
  readonly send: () => Promise<Answer>;
  /**
   * Called once with the result, however late: the player may be on any page by then. `isAwaited` returns false once the
   * player has gone on.
   */
  readonly onResult: (answer: Answer, isAwaited: () => boolean) => Result | Promise<Result>;
}

/**
 * Sends a request to the backend and shows that it is pending. When that takes long, the player may go on without the
 * result, or ask again, and this resolves with undefined. Undefined never means that the request has failed.
 */
export async function requestWithSpinner<Answer, Result>({
  name,
  message,
  send,
  onResult,
}: RequestWithSpinner<Answer, Result>): Promise<Result | undefined> {
  const isHere = appNavigator.noteTop();
  const call = Symbol();
  latest.set(name, call);
  const answer = requestOnce(name, send);
  const endWaiting = message === undefined ? undefined : showWaiting(message);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let offer: ReturnType<typeof offerToGoOn> | undefined;
  const leaves = new Promise<void>((resolve) => {
    timer = setTimeout(() => {
      // With another page on top the player has gone on already.
      if (!isHere()) return resolve();
      offer = offerToGoOn();
      void offer.closed.then(() => resolve());
    }, goOnDelay);
  });
  let isAwaited = true;
  const goesOn = leaves.then(() => {
    isAwaited = false;
    return undefined;
  });
  const taken = answer.then((result) =>
    latest.get(name) === call ? onResult(result, () => isAwaited) : undefined,
  );
  try {
    return await Promise.race([taken, goesOn]);
  } finally {
    clearTimeout(timer);
    offer?.close();
    endWaiting?.();
  }
}

const offerToGoOn = () =>
  showPopup(
    <AppPopup
      topView={<LoadingSpinner size={60} />}
      title="No answer yet"
      message="Don't worry, nothing will happen twice. You can keep playing in the meantime."
      buttonLabel="KEEP PLAYING"
      buttonWidth={260}
      height={240}
    />,
  );
