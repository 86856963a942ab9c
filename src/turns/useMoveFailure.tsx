import { type ComponentProps, useEffect, useRef } from 'react';
import { turnOutcomeTexts } from '../data/games/TurnOutcome';
import { goHome, HomeTab } from '../services/games/gameNavigation';
import { updateGame } from '../services/update/updateGame';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import type { FailedOutcome } from './MoveSender';

const home = () => goHome(HomeTab.games, true);

/** What a screen says otherwise when another try may help. */
type Offer = Partial<
  Pick<
    ComponentProps<typeof AppPopup>,
    'title' | 'message' | 'buttonLabel' | 'secondaryLabel' | 'onSecondary'
  >
>;

/** Says why a turn was not stored, for as long as the state says so, and offers ways on. */
export function useMoveFailure(
  state: { readonly type: string; readonly outcome?: FailedOutcome },
  tryAgain: () => void,
  offer?: Offer,
): void {
  const latest = useRef({ tryAgain, offer });
  latest.current = { tryAgain, offer };
  useEffect(() => {
    const { outcome } = state;
    if (!outcome) return;
    const popup = showPopup(
      outcome === 'failed' ? (
        <AppPopup
          title="Oh no!"
          message={turnOutcomeTexts.failed}
          image="popup_nointernet"
          buttonLabel="Try again"
          onButton={() => latest.current.tryAgain()}
          secondaryLabel="Home"
          onSecondary={home}
          {...latest.current.offer}
        />
      ) : outcome === 'outdated' ? (
        <AppPopup
          title="We've Improved!"
          message={turnOutcomeTexts.outdated}
          image="popup_gameupdate_icn"
          buttonLabel="Update"
          onButton={updateGame}
          secondaryLabel="Home"
          onSecondary={home}
        />
      ) : (
        <AppPopup
          title="Oh no!"
          message={turnOutcomeTexts[outcome]}
          image="popup_sad"
          buttonLabel="Home"
          onButton={home}
        />
      ),
      { back: 'stay' },
    );
    return () => popup.close();
  }, [state]);
}
