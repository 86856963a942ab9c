import type { ReactNode } from 'react';
import { boostNames, boosts } from '../records/boosts';
import { noPowerups } from '../records/PowerupCounts';
import { TrackingEvent } from '../records/tracking';
import { AdService } from '../registry/contracts/AdService';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { InventoryService } from '../registry/contracts/InventoryService';
import { service } from '../registry/services';
import { SoundButton } from '../ui/buttons/SoundButton';
import { ConfirmPopup } from '../ui/overlays/ConfirmPopup';
import { NoticePopup } from '../ui/overlays/NoticePopup';
import { showPopup } from '../ui/overlays/showPopup';
import { picture } from '../ui/pictures/picture';
import styles from './askToGiveUp.module.css';
import { HintOfferButton } from './board/HintOfferButton';
import type { GuessRoundView } from './GuessRound';
import type { SavedGuess } from './guessDraft';

const placement = 'guessGiveUpW2E';

export interface GuessToGiveUp {
  readonly round: GuessRoundView;
  readonly draft: Pick<SavedGuess, 'isHintOffered' | 'endHintOffer'>;
}

export interface GiveUpQuestion {
  readonly message: string;
  readonly picture: ReactNode;
  /** Leaves without giving up. The player can continue the guess later. */
  readonly onLater: () => void;
}

/** Asks before a player gives up. However the question is closed, the round continues unless the player gives up. */
export async function askToGiveUp(guess: GuessToGiveUp, question: GiveUpQuestion): Promise<void> {
  const { round } = guess;
  if (!round.canGiveUp) return;
  round.add({ type: 'GuessPauseEvent', cover: 'question' });
  const choice = await ask(guess, question);
  if (choice === 'giveUp') return round.add({ type: 'GuessGiveUpEvent' });
  if (choice === 'later') return question.onLater();
  if (choice === 'hint') await earnHint(guess);
  round.add({ type: 'GuessResumeEvent', cover: 'question' });
}

type Choice = 'giveUp' | 'hint' | 'later' | undefined;

async function ask(guess: GuessToGiveUp, { onLater: _, ...question }: GiveUpQuestion): Promise<Choice> {
  let choice: Choice;
  const popup = showPopup((popup) => {
    const choose = (chosen: Choice) => () => {
      choice = chosen;
      popup.close();
    };
    return (
      <ConfirmPopup
        title="Are you sure?"
        {...question}
        cancelLabel="Give Up"
        onCancel={choose('giveUp')}
        confirmLabel="Play On"
        below={
          <>
            {canOfferHint(guess) && <HintOfferButton onTap={choose('hint')} />}
            <SoundButton className={styles.later} onTap={choose('later')}>
              Later
            </SoundButton>
          </>
        }
      />
    );
  });
  // Closes the question if the player ends the guess on another phone.
  const following = guess.round.changes.subscribe(() => guess.round.canGiveUp || popup.close());
  await popup.closed;
  following.unsubscribe();
  return choice;
}

/** Only for players who own no boost that reveals a letter. */
function canOfferHint({ draft, round }: GuessToGiveUp): boolean {
  const { powerups } = service(InventoryService).inventory;
  const isStuck = boostNames.every((boost) => !boosts[boost].showsLetter || powerups[boost] < 1);
  const isNeeded = draft.isHintOffered && round.state.type !== 'chooseSlot' && isStuck;
  return isNeeded && service(AdService).isRewardedAdReady(placement);
}

async function earnHint(guess: GuessToGiveUp): Promise<void> {
  service(AppAnalytics).logEvent(TrackingEvent.adW2EClick, { ad_unit_id: placement });
  const isEarned = await service(AdService).showRewardedAd(placement);
  const oneHint = { ...noPowerups, hint: 1 };
  if (!isEarned || service(InventoryService).applyPowerupDelta(oneHint) !== 'success') return;
  guess.draft.endHintOffer();
  const size = 'calc(85 * var(--u))';
  const hint = <img src={picture('shop_hint_icn_large')} alt="" style={{ width: size, height: size }} />;
  await showPopup(
    <NoticePopup topView={hint} text="Hint" message="You have earned a hint" buttonLabel="Okay" />,
  ).closed;
}
