import { showToast } from '../overlays/toasts';
import { picture } from '../pictures/picture';
import { openShop } from './openShop';

/** Says that the coins aren't enough and opens the shop. Resolves when the player has left it. */
export function showInsufficientCoins(): Promise<void> {
  showToast('You do not have sufficient coins!', {
    background: '#2196f3',
    textColor: '#fff',
    icon: <img src={picture('coin_icn')} alt="" />,
  });
  return openShop();
}
