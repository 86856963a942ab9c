import { drawingsMade } from '../../records/PlayerRecord';
import { Backend } from '../../registry/contracts/Backend';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { turnOnNotifications } from '../../services/notifications/notificationPermission';
import { showPopup } from '../../ui/overlays/showPopup';
import type { Show } from './HomePopup';
import { dueMilestone } from './milestones';
import { PromptPopup } from './PromptPopup';

const askedKey = () => `${service(OwnPlayer).playerId}:notification_prompt_milestone`;
/** Numbers of drawings. Players are asked before they make this drawing, or at their next visit to home. */
const milestones = [6, 16, 36, 66];
/** Asks at most once per start of the game. */
let isAsked = false;

/** Offers to turn on notifications about the player's turns. */
export async function notifications(): Promise<Show | undefined> {
  const drawings = drawingsMade(service(OwnPlayer).currentPlayer);
  const preferences = service(PreferenceStore);
  const milestone = dueMilestone(milestones, drawings, preferences.prefGetInt(askedKey()) ?? 0);
  if (isAsked || milestone === undefined) return undefined;
  const permission = await service(Backend).messages.permission();
  if (permission === 'granted' || permission === 'unavailable') return undefined;
  return () => {
    isAsked = true;
    void preferences.prefSetInt(askedKey(), milestone);
    showPopup(
      <PromptPopup
        title="DON'T MISS A TURN!"
        message="Turn on notifications to instantly know when your friends send you a turn"
        colors={['#7B4BFF', '#2F7BFF']}
        image="notif_prompt_graphic"
        primaryLabel="ENABLE"
        onPrimary={turnOnNotifications}
      />,
    );
  };
}
