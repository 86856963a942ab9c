import { canReviewInApp, requestReview } from '../../device/inAppReview';
import { drawingsMade } from '../../records/PlayerRecord';
import { type AppRatingPromptType, TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { SupportService } from '../../registry/contracts/SupportService';
import { service } from '../../registry/services';
import { showPopup } from '../../ui/overlays/showPopup';
import { showToast } from '../../ui/overlays/toasts';
import { FeedbackSheet } from './FeedbackSheet';
import type { Show } from './HomePopup';
import { dueMilestone } from './milestones';
import { PromptPopup } from './PromptPopup';

const loveCountKey = 'app_rating_prompted';
const loveDrawingKey = 'app_rating_drawing';
const askedKey = () => `${service(OwnPlayer).playerId}:app_rating_milestone`;
/** Numbers of drawings. Players are asked before they make this drawing, or at their next visit to home. */
const milestones = [10, 25, 45, 75, 120, 175];
const maxLove = 3;
const drawingsBetween = 26;

export interface RatingMoment {
  readonly drawings: number;
  /** How often the player has tapped LOVE IT, and the number of drawings at the last time. */
  readonly loved: number;
  readonly lovedAt: number;
  /** The last milestone at which the player was asked, whatever the response was. */
  readonly asked: number;
}

/** Returns the milestone at which to ask the player now, if any. */
export function dueRating({ drawings, loved, lovedAt, asked }: RatingMoment): number | undefined {
  const milestone = dueMilestone(milestones, drawings, asked);
  if (milestone === undefined || loved >= maxLove) return undefined;
  return loved === 0 || milestone - 1 - lovedAt >= drawingsBetween ? milestone : undefined;
}

/** Asks at most once per start of the game. */
let isAsked = false;

const logRating = (prompt_type: AppRatingPromptType) =>
  service(AppAnalytics).logEvent(TrackingEvent.appRating, { prompt_type });

/** Asks players whether they love the game. If so, they can rate it in the store; others can send feedback. */
export function rating(): Show | undefined {
  const preferences = service(PreferenceStore);
  const moment = {
    drawings: drawingsMade(service(OwnPlayer).currentPlayer),
    loved: preferences.prefGetInt(loveCountKey) ?? 0,
    lovedAt: preferences.prefGetInt(loveDrawingKey) ?? 0,
    asked: preferences.prefGetInt(askedKey()) ?? 0,
  };
  const milestone = dueRating(moment);
  if (isAsked || milestone === undefined) return undefined;
  const beginAsking = () => {
    isAsked = true;
    void preferences.prefSetInt(askedKey(), milestone);
    logRating('custom');
  };
  // Also counts as asked: otherwise it would be logged at every start of the game.
  if (!canReviewInApp()) return void beginAsking();
  return () => {
    beginAsking();
    showPopup(
      <RatingPrompt
        onLove={() => {
          logRating('native');
          void requestReview();
          void preferences.prefSetInt(loveCountKey, moment.loved + 1);
          void preferences.prefSetInt(loveDrawingKey, moment.drawings);
        }}
      />,
    );
  };
}

function RatingPrompt({ onLove }: { onLove: () => void }) {
  return (
    <PromptPopup
      title="Love Scrawlix Me?"
      message="Do you like playing our game?"
      colors={['#F26B2E', '#E01E8A']}
      image="rating_graphic"
      primaryLabel="LOVE IT"
      onPrimary={onLove}
      secondaryLabel="Not Really"
      onSecondary={() => {
        logRating('feedback');
        showPopup(<FeedbackSheet onSend={sendFeedback} />);
      }}
    />
  );
}

async function sendFeedback(text: string): Promise<boolean> {
  const data = { feedback: JSON.stringify(text) };
  const isFiled = await service(SupportService).saveSupportIncident('playerFeedback', data);
  showToast(isFiled ? 'Thanks for your feedback!' : 'Your feedback could not be sent. Please try again.', {
    isDone: isFiled,
  });
  return isFiled;
}
