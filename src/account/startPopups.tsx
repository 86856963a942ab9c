import type { ComponentProps } from 'react';
import { AccountService } from '../registry/contracts/AccountService';
import { service } from '../registry/services';
import { composeSupportMail } from '../services/account/composeSupportMail';
import { updateGame } from '../services/update/updateGame';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';

/** These popups can't be closed, since the player can't continue. They disappear with the page below. */
function showBlocking(popup: Omit<ComponentProps<typeof AppPopup>, 'isBadgeBare' | 'closeOnButton'>): void {
  void showPopup(<AppPopup height={240} {...popup} isBadgeBare closeOnButton={false} />, {
    back: 'stay',
  });
}

export const showUpdatePopup = () =>
  showBlocking({
    title: "We've Improved!",
    message: 'We have made some changes to the game that will improve your experience',
    image: 'popup_gameupdate_icn',
    buttonLabel: 'Update',
    onButton: updateGame,
  });

export const showBlockedPopup = () =>
  showBlocking({
    title: 'Blocked',
    message: 'You have been blocked from this game due to violation of our community guidelines.',
    image: 'popup_remove_player',
    buttonLabel: 'Contact Support',
    onButton: composeSupportMail,
    buttonWidth: 190,
  });

export const showAccountSuspendedPopup = () =>
  showBlocking({
    title: 'Account Suspended',
    message: (
      <>
        Your account has been suspended because you requested an account deletion
        <br />
        <br />
        You may check the status of your delete request by clicking the button below
      </>
    ),
    image: 'popup_gameupdate_icn',
    buttonLabel: 'Check Status',
    onButton: () => service(AccountService).openDeleteAccountPage(),
    buttonWidth: 170,
    height: 300,
  });
