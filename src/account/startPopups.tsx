import type { ComponentProps } from 'react';
import { filter, take } from 'rxjs';
import { AccountService } from '../registry/contracts/AccountService';
import { AppLoadingService, type LoadingStage } from '../registry/contracts/AppLoadingService';
import { service } from '../registry/services';
import { composeSupportMail } from '../services/account/composeSupportMail';
import { updateGame } from '../services/update/updateGame';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';

type Texts = Omit<ComponentProps<typeof AppPopup>, 'isBadgeBare' | 'closeOnButton'>;

/** These popups can't be closed, since the player can't continue. They disappear when loading goes on or starts anew. */
function showBlocking(stage: LoadingStage, texts: Texts): void {
  const popup = showPopup(<AppPopup height={240} {...texts} isBadgeBare closeOnButton={false} />, {
    back: 'stay',
  });
  const later = service(AppLoadingService).stages.pipe(filter((update) => update.stage !== stage));
  later.pipe(take(1)).subscribe(() => popup.close());
}

export const showUpdatePopup = () =>
  showBlocking('forceUpdate', {
    title: "We've Improved!",
    message: 'We have made some changes to the game that will improve your experience',
    image: 'popup_gameupdate_icn',
    buttonLabel: 'Update',
    onButton: updateGame,
  });

export const showBlockedPopup = () =>
  showBlocking('banned', {
    title: 'Blocked',
    message: 'You have been blocked from this game due to violation of our community guidelines.',
    image: 'popup_remove_player',
    buttonLabel: 'Contact Support',
    onButton: composeSupportMail,
    buttonWidth: 190,
  });

export const showAccountSuspendedPopup = () =>
  showBlocking('suspended', {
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
