import { ConfirmPopup } from '../../ui/overlays/ConfirmPopup';
import { showPopup } from '../../ui/overlays/showPopup';
import type { GuessBloc } from './GuessBloc';
import { StreakBadge } from './StreakBadge';

/** The way out of a guess. However the question is closed, the drawing goes on unless the player gives up. */
export async function askToGiveUp(bloc: GuessBloc): Promise<void> {
  if (!bloc.canGiveUp) return;
  bloc.add({ type: 'GuessPauseEvent' });
  let givesUp = false;
  const popup = showPopup(
    <ConfirmPopup
      title="Are you sure?"
      message="If you give up, you will lose your streak!"
      picture={<StreakBadge streak={bloc.game.game?.streak ?? 0} />}
      cancelLabel="Give Up"
      onCancel={() => {
        givesUp = true;
      }}
      confirmLabel="Play On"
    />,
  );
  await popup.closed;
  bloc.add({ type: givesUp ? 'GuessGiveUpEvent' : 'GuessResumeEvent' });
}
