import type { ReactNode } from 'react';
import { AppPopup } from './AppPopup';
import { showPopup } from './showPopup';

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
  /** Design pixels. */
  readonly height?: number;
}

/** Asks a yes-or-no question. Resolves to undefined if it was closed without a choice. */
export function ask({
  picture,
  no = 'NO',
  yes = 'YES',
  mayWait,
  height = 240,
  ...texts
}: Question): Promise<boolean | undefined> {
  return new Promise((resolve) => {
    const popup = showPopup(
      <AppPopup
        {...texts}
        topView={picture}
        height={height}
        secondaryLabel={no}
        onSecondary={() => resolve(false)}
        buttonLabel={yes}
        onButton={() => resolve(true)}
        showCloseButton={mayWait}
      />,
    );
    // After a choice this comes too late to change it.
    void popup.closed.then(() => resolve(undefined));
  });
}
