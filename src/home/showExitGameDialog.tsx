import { leaveGame } from '../device/leaveGame';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';

/** Asks whether to leave the game. Resolves when the question is closed. */
export function showExitGameDialog(back?: 'stay'): Promise<unknown> {
  return showPopup(
    <AppPopup
      title="Exit Game?"
      message="Are you sure? There is so much more to scrawlix today!"
      image="popup_exitgame"
      height={230}
      buttonLabel="No"
      secondaryLabel="Yes"
      onSecondary={leaveGame}
    />,
    { back },
  ).closed;
}
