import { MatchmakingService } from '../registry/contracts/MatchmakingService';
import { service } from '../registry/services';
import { openRandomMatch } from '../services/games/gameNavigation';
import { showToast } from '../ui/overlays/toasts';
import { picture } from '../ui/pictures/picture';

/** One wish for a random opponent at a time. False when there is one already. */
export function startRandomMatch(): boolean {
  if (service(MatchmakingService).openMatches.length > 0) {
    showToast('You have pending matches!', { icon: <img src={picture('random_icn')} alt="" /> });
    return false;
  }
  openRandomMatch();
  return true;
}
