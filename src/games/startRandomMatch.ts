import { MatchmakingService } from '../registry/contracts/MatchmakingService';
import { service } from '../registry/services';
import { openRandomMatch } from '../services/games/gameNavigation';
import { showToast } from '../ui/overlays/toasts';

/** One wish for a random opponent at a time. False when there is one already. */
export function startRandomMatch(): boolean {
  if (service(MatchmakingService).openMatches.length > 0) {
    showToast('You have pending matches!', { background: 'rgb(244 67 54 / 0.9)' });
    return false;
  }
  openRandomMatch();
  return true;
}
