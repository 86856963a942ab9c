import { MatchmakingService } from '../registry/contracts/MatchmakingService';
import { service } from '../registry/services';
import { openRandomMatch } from '../services/games/gameNavigation';
import { showToast } from '../ui/overlays/toasts';
import { picture } from '../ui/pictures/picture';

/** Starts a random match. Returns false if the player is still waiting for an earlier one. */
export function startRandomMatch(): boolean {
  if (service(MatchmakingService).openMatches.length > 0) {
    showToast('You have pending matches!', { icon: <img src={picture('random_icn')} alt="" /> });
    return false;
  }
  openRandomMatch();
  return true;
}
