import { canReviewInApp, requestReview } from '../../device/inAppReview';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { SupportService } from '../../registry/contracts/SupportService';
import { service } from '../../registry/services';
import { showPopup } from '../../ui/overlays/showPopup';
import { showToast } from '../../ui/overlays/toasts';
import { FeedbackSheet } from './FeedbackSheet';
import type { Show } from './HomePopup';
import { PromptPopup } from './PromptPopup';

const loveCountKey = 'app_rating_prompted';
const loveDrawingKey = 'app_rating_drawing';
/** Before the drawing of this number players are asked. */
const milestones = [10, 25, 45, 75, 120, 175];
const maxLove = 3;
const drawingsBetween = 26;

export interface RatingMoment {
  readonly drawings: number;
  /** How often the player has said that they love the game, and after how many drawings last. */
  readonly loved: number;
  readonly lovedAt: number;
}

export function isRatingDue({ drawings, loved, lovedAt }: RatingMoment): boolean {
  if (!milestones.includes(drawings + 1) || loved >= maxLove) return false;
  return loved === 0 || drawings - lovedAt >= drawingsBetween;
}

/** Once in each run of the game. */
let isAsked = false;

const logRating = (prompt_type: 'custom' | 'feedback' | 'native') =>
  service(AppAnalytics).logEvent(TrackingEvent.appRating, { prompt_type });

/** Who loves the game may say so in the store; who doesn't may tell us why. */
export function rating(): Show | undefined {
  const preferences = service(PreferenceStore);
  const moment = {
    drawings: service(OwnPlayer).currentPlayer.user.stats?.drawings ?? 0,
    loved: preferences.prefGetInt(loveCountKey) ?? 0,
    lovedAt: preferences.prefGetInt(loveDrawingKey) ?? 0,
  };
  if (isAsked || !isRatingDue(moment)) return undefined;
  isAsked = true;
  logRating('custom');
  if (!canReviewInApp()) return undefined;
  return () => {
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

export function RatingPrompt({ onLove }: { onLove: () => void }) {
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
  showToast(isFiled ? 'Thank you for telling us!' : 'Your words could not be sent. Please try again.', {
    isDone: isFiled,
  });
  return isFiled;
}
