import { boughtDrawings, canvasPrice } from '../../../data/groups/canvasRules';
import { GroupAvatar } from '../../../profile/GroupAvatar';
import type { Group } from '../../../records/groups/Group';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { InventoryService } from '../../../registry/contracts/InventoryService';
import { service } from '../../../registry/services';
import { DepthButton } from '../../../ui/buttons/DepthButton';
import { PopupCloseButton } from '../../../ui/buttons/PopupCloseButton';
import { HeaderCoinBalance } from '../../../ui/coins/HeaderCoinBalance';
import { openShop } from '../../../ui/coins/openShop';
import { PriceTag } from '../../../ui/coins/PriceTag';
import { requestOnce, useIsPending } from '../../../ui/loading/requestOnce';
import { showPopup } from '../../../ui/overlays/showPopup';
import { showFailed, showToast } from '../../../ui/overlays/toasts';
import { useClose } from '../../../ui/overlays/useClose';
import { picture } from '../../../ui/pictures/picture';
import { ellipsize, isolateName } from '../../../ui/text';
import { trackBuyCanvas } from '../trackCanvases';
import styles from './showBuyCanvasPopup.module.css';

const maxNameLength = 15;

export function showBuyCanvasPopup(group: Group): void {
  showPopup(<BuyCanvasPopup group={group} />);
}

function BuyCanvasPopup({ group }: { readonly group: Group }) {
  const close = useClose();
  const what = `buy a canvas ${group.id}`;
  const isWaiting = useIsPending(what);
  const buy = async () => {
    if (isWaiting) return;
    if (service(InventoryService).inventory.coins < canvasPrice) return openShop();
    const outcome = await requestOnce(what, () => service(GroupPlayService).addBoughtSlot(group.id));
    if (outcome === 'insufficientCoins') return openShop();
    if (outcome === 'failed') return showFailed();
    if (typeof outcome !== 'string') trackBuyCanvas(group);
    if (outcome === 'limit') showToast("This group can't buy any more canvases.");
    close();
  };
  return (
    <div className={styles.page}>
      <div className={styles.coins}>
        <HeaderCoinBalance />
      </div>
      <div className={styles.card} data-waiting={isWaiting || undefined}>
        <div className={styles.top}>
          <GroupAvatar groupId={group.id} size={84} />
          <img src={picture('groups/group_card_add_icn')} alt="" />
        </div>
        <PopupCloseButton />
        <h2>Buy a canvas?</h2>
        <p>
          Add a new canvas to '{isolateName(ellipsize(group.name, maxNameLength))}' for {boughtDrawings}{' '}
          drawings?
        </p>
        <DepthButton
          label={isWaiting ? 'Please wait...' : 'BUY'}
          width={262}
          height={47}
          fontSize={22}
          disabled={isWaiting}
          onTap={buy}
        >
          {!isWaiting && <PriceTag coins={canvasPrice} />}
        </DepthButton>
      </div>
    </div>
  );
}
