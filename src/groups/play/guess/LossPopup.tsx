import { AppPopup } from '../../../ui/overlays/AppPopup';
import { PopupHere } from '../../../ui/overlays/PopupHere';
import type { DrawingOutcome } from './drawingOutcome';
import { GroupStreakAvatar } from './GroupStreakAvatar';

interface LossPopupProps {
  readonly groupId: string;
  readonly outcome: Extract<DrawingOutcome, 'lost' | 'expired'>;
  readonly onOkay: () => void;
}

const messages = {
  lost: 'Your group has run out of attempts to guess this drawing',
  expired: 'The time to guess this drawing has expired',
} as const;

/** Tells the player that the drawing can't be won any more. */
export const LossPopup = ({ groupId, outcome, onOkay }: LossPopupProps) => (
  <PopupHere>
    <AppPopup
      topView={<GroupStreakAvatar groupId={groupId} />}
      title="Ohh No!"
      message={messages[outcome]}
      height={230}
      buttonLabel="OKAY"
      onButton={onOkay}
    />
  </PopupHere>
);
