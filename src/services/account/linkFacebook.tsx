import { requestWithSpinner } from '../../ui/loading/requestWithSpinner';
import { AppPopup } from '../../ui/overlays/AppPopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { showToast } from '../../ui/overlays/toasts';
import { linkFacebookAccount } from './linkFacebookAccount';
import { isTrackingRefused, trackingRefusedText } from './trackingRefusal';

/**
 * Runs when the player taps a "connect Facebook" button. Returns true if the account is linked now. Otherwise the
 * player is told, even if the response arrives after they have gone on with something else.
 */
export async function connectFacebook(): Promise<boolean> {
  let linked = Promise.resolve(false);
  let problem = 'Facebook login failed!';
  // No timeout here: players may stay on Facebook's own page as long as they like.
  await new Promise<void>((resolve) => {
    linked = linkFacebookAccount(resolve)
      .catch((error) => {
        if (!isTrackingRefused(error)) throw error;
        problem = trackingRefusedText;
        return false;
      })
      .finally(resolve);
  });
  const isLinked = await requestWithSpinner({
    name: 'connect Facebook',
    message: 'Connecting to Facebook...',
    send: () => linked,
    onResult: (isDone) => {
      if (isDone) showToast('You are connected to Facebook!', { isDone: true });
      else showFacebookFailure(problem);
      return isDone;
    },
  });
  return isLinked === true;
}

const showFacebookFailure = (message: string) =>
  showPopup(<AppPopup title="Error!" message={message} image="popup_sad" buttonLabel="Okay" height={200} />);
