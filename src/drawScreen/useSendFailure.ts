import type { DrawRoundView } from '../drawing/DrawRound';
import { useRoundFailure } from '../rounds/useRoundFailure';
import { useBloc } from '../state/useBloc';

/** When a drawing could not be sent, offers to send it again or to go on drawing. */
export function useSendFailure(round: DrawRoundView): void {
  const state = useBloc(round);
  const offer = {
    title: 'Your drawing is still here',
    message: "It hasn't arrived yet. Your connection may be slow.",
    buttonLabel: 'Send again',
    secondaryLabel: 'Back to it',
    onSecondary: () => round.add({ type: 'KeepDrawingEvent' }),
  };
  const send = () => round.add({ type: 'SendDrawingEvent' });
  useRoundFailure(state, send, offer, 'Your drawing is kept on your profile.');
}
