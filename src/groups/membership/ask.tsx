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
}

/** Asks about a player or a group; resolves with true for yes. */
export async function ask({
  picture,
  title,
  message,
  no = 'NO',
  yes = 'YES',
  isHarmful = false,
}: Question): Promise<boolean> {
  const popup = showPopup<boolean>(({ close }) => (
    <AppPopup
      topView={picture}
      title={title}
      message={message}
      height={240}
      secondaryLabel={no}
      buttonLabel={yes}
      buttonColor={isHarmful ? 'harm' : 'primary'}
      closeOnButton={false}
      onButton={() => close(true)}
    />
  ));
  return (await popup.closed) === true;
}
