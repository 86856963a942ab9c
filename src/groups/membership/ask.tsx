import type { ReactNode } from 'react';
import { AppPopup } from '../../ui/overlays/AppPopup';
import { showPopup } from '../../ui/overlays/showPopup';

export interface Question {
  /** Whom or what it is about. */
  readonly picture: ReactNode;
  readonly title: string;
  readonly message: ReactNode;
  readonly no?: string;
  readonly yes?: string;
  readonly isHarmful?: boolean;
  /** Offers a way out that answers neither. */
  readonly mayWait?: boolean;
}

/** Asks about a player or a group; resolves with undefined when it was closed without an answer. */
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
