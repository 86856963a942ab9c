import { HintOfferButton } from '../../guessing/board/HintOfferButton';
import { boostNames, boosts } from '../../records/boosts';
import { noPowerups } from '../../records/PowerupCounts';
import { TrackingEvent } from '../../records/tracking';
import { AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { ConfirmPopup } from '../../ui/overlays/ConfirmPopup';
import { NoticePopup } from '../../ui/overlays/NoticePopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { picture } from '../../ui/pictures/picture';
import type { GuessBloc } from './GuessBloc';
import { StreakBadge } from './StreakBadge';

const placement = 'guessGiveUpW2E';

/** The way out of a guess. However the question is closed, the drawing goes on unless the player gives up. */
export async function askToGiveUp(bloc: GuessBloc): Promise<void> {
  if (!bloc.canGiveUp) return;
  bloc.add({ type: 'GuessPauseEvent' });
  const choice = await ask(bloc);
  if (choice === 'giveUp') return bloc.add({ type: 'GuessGiveUpEvent' });
  if (choice === 'hint') await earnHint(bloc);
  bloc.add({ type: 'GuessResumeEvent' });
}

async function ask(bloc: GuessBloc): Promise<'giveUp' | 'hint' | undefined> {
  let choice: 'giveUp' | 'hint' | undefined;
  const popup = showPopup((popup) => (
    <ConfirmPopup
      title="Are you sure?"
      message="If you give up, you will lose your streak!"
      picture={<StreakBadge streak={bloc.game.game?.streak ?? 0} />}
      cancelLabel="Give Up"
      onCancel={() => {
        choice = 'giveUp';
      }}
      confirmLabel="Play On"
      below={
        canOfferHint(bloc) && (
          <HintOfferButton
            onTap={() => {
              choice = 'hint';
              popup.close();
            }}
          />
        )
      }
    />
  ));
  await popup.closed;
  return choice;
}

/** Only to players who have nothing left that shows a letter. */
function canOfferHint(bloc: GuessBloc): boolean {
  const { powerups } = service(InventoryService).inventory;
  const isStuck = boostNames.every((boost) => !boosts[boost].showsLetter || powerups[boost] < 1);
  const isNeeded = bloc.isHintOffered && bloc.state.type !== 'chooseSlot' && isStuck;
  return isNeeded && service(AdService).isRewardedAdReady(placement);
}

async function earnHint(bloc: GuessBloc): Promise<void> {
  service(AppAnalytics).logEvent(TrackingEvent.adW2EClick, { ad_unit_id: placement });
  const isEarned = await service(AdService).showRewardedAd(placement);
  const oneHint = { ...noPowerups, hint: 1 };
  if (!isEarned || service(InventoryService).applyPowerupDelta(oneHint) !== 'success') return;
  bloc.isHintOffered = false;
  const size = 'calc(85 * var(--u))';
  const hint = <img src={picture('shop_hint_icn_large')} alt="" style={{ width: size, height: size }} />;
  await showPopup(
    <NoticePopup topView={hint} text="Hint" message="You have earned a hint" buttonLabel="Okay" />,
  ).closed;
}
