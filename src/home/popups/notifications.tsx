import { Backend } from '../../registry/contracts/Backend';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { turnOnNotifications } from '../../services/notifications/notificationPermission';
import { showPopup } from '../../ui/overlays/showPopup';
import type { Show } from './HomePopup';
import { PromptPopup } from './PromptPopup';

/** Before the drawing of this number players are asked. */
const milestones = [6, 16, 36, 66];
/** Once in each run of the game. */
let isAsked = false;

/** Whoever plays with friends wants to know when it is their turn. */
export async function notifications(): Promise<Show | undefined> {
  const drawings = service(OwnPlayer).currentPlayer.user.stats?.drawings ?? 0;
  if (isAsked || !milestones.includes(drawings + 1)) return undefined;
  const permission = await service(Backend).messages.permission();
  if (permission === 'granted' || permission === 'unavailable') return undefined;
  return () => {
    isAsked = true;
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
