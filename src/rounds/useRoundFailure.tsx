import { type ComponentProps, useContext, useEffect, useEffectEvent } from 'react';
import { turnOutcomeTexts } from '../data/games/TurnOutcome';
import { goHomeFromGame } from '../services/home/homeNavigation';
import { updateGame } from '../services/update/updateGame';
import { PageKey } from '../ui/navigation/pageHooks';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import type { FailedOutcome } from './Delivery';

/** Replaces the default texts and buttons when another attempt may help. */
type Offer = Partial<
  Pick<
    ComponentProps<typeof AppPopup>,
    'title' | 'message' | 'buttonLabel' | 'secondaryLabel' | 'onSecondary'
  >
>;

/**
 * Shows why a round was not stored, and what the player can do. Without a state it shows nothing, for pages that tell a
 * failure in their own way. `kept` tells what isn't lost when another attempt can't help.
 */
export function useRoundFailure(
  state: { readonly type: string; readonly outcome?: FailedOutcome } | undefined,
  tryAgain: () => void,
  offer?: Offer,
  kept?: string,
): void {
  // A link may have opened another page above this one while the round was being stored.
  const page = useContext(PageKey);
  const show = useEffectEvent((outcome: FailedOutcome) =>
    showPopup(
      outcome === 'failed' ? (
        <AppPopup
          title="Oh no!"
          message={turnOutcomeTexts.failed}
          image="popup_nointernet"
          buttonLabel="Try again"
          onButton={tryAgain}
          secondaryLabel="Home"
          onSecondary={goHomeFromGame}
          {...offer}
        />
      ) : outcome === 'outdated' ? (
        <AppPopup
          title="We've Improved!"
          message={turnOutcomeTexts.outdated}
          image="popup_gameupdate_icn"
          buttonLabel="Update"
          onButton={updateGame}
          closeOnButton={false}
          secondaryLabel="Home"
          onSecondary={goHomeFromGame}
        />
      ) : (
        <AppPopup
          title="Oh no!"
          message={[turnOutcomeTexts[outcome], kept].filter(Boolean).join(' ')}
          image="popup_sad"
          buttonLabel="Home"
          onButton={goHomeFromGame}
        />
      ),
      { back: 'stay', page },
    ),
  );
  useEffect(() => {
    if (!state?.outcome) return;
    const popup = show(state.outcome);
    return () => popup.close();
  }, [state]);
}
