import type { DrawRoundView } from '../drawing/DrawRound';
import { AppPopup } from '../ui/overlays/AppPopup';
import { PopupHere } from '../ui/overlays/PopupHere';

interface TurnOverPopupProps {
  readonly title: string;
  readonly message: string;
  /** Set on the drawing page, where the player may save the drawing before leaving. */
  readonly round: DrawRoundView | undefined;
  readonly onTakeBack?: (() => void) | undefined;
  readonly onLeave: () => void;
}

/** Tells a player in the middle of a turn that it has ended. Offers the first two ways to go on that are possible. */
export function TurnOverPopup({ title, message, round, onTakeBack, onLeave }: TurnOverPopupProps) {
  const leave = { label: 'Leave', run: onLeave };
  const ways = [leave];
  if (round?.controller.hasDrawingStrokes) {
    ways.unshift({ label: 'Save it', run: () => round.add({ type: 'SendDrawingEvent' }) });
  }
  if (onTakeBack) ways.unshift({ label: 'Take it back', run: onTakeBack });
  const [first = leave, second] = ways;
  return (
    <PopupHere>
      <AppPopup
        title={title}
        message={message}
        image="popup_sad"
        buttonLabel={first.label}
        onButton={first.run}
        secondaryLabel={second?.label}
        onSecondary={second?.run}
      />
    </PopupHere>
  );
}
