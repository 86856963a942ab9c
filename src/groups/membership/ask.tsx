import type { ReactNode } from 'react';
import { AppPopup } from '../../ui/overlays/AppPopup';
import { showPopup } from '../../ui/overlays/showPopup';

export interface Question {
  /** Picture of the player or group that the question is about. */
  readonly picture: ReactNode;
  readonly title: string;
  readonly message: ReactNode;
  readonly no?: string;
  readonly yes?: string;
  readonly isHarmful?: boolean;
  /** Adds a close button, so that the player can decide later. */
  readonly mayWait?: boolean;
}

/** Asks a question about a player or a group. Resolves to undefined if it was closed without a choice. */
export function ask({
  picture,
  title,
  message,
  no = 'NO',
  yes = 'YES',
  isHarmful = false,
  mayWait = false,
}: Question): Promise<boolean | undefined> {
  const popup = showPopup<boolean>(({ close }) => (
    <AppPopup
      topView={picture}
      title={title}
      message={message}
      height={240}
      secondaryLabel={no}
      buttonLabel={yes}
      isHarmful={isHarmful}
      showCloseButton={mayWait}
      closeOnSecondary={false}
      onSecondary={() => close(false)}
      closeOnButton={false}
      onButton={() => close(true)}
    />
  ));
  return popup.closed;
}
