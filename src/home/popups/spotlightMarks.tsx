import { firstValueFrom } from 'rxjs';
import { FtueProgressService, FtueStep } from '../../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { SpotlightService } from '../../registry/contracts/SpotlightService';
import { service } from '../../registry/services';
import { delayed } from '../../state/waits';
import { hideCoachOverlay, showCoachOverlay } from '../../ui/coachOverlay';
import { appNavigator } from '../../ui/navigation/Navigator';
import type { Show } from './HomePopup';
import { SpotlightMark } from './SpotlightMark';

const introductionLevel = 5;
const friendLevel = 4;
const readingTime = 4000;

/** Where each mark points. */
const profileTab = () => document.querySelector('[data-place="spotlight"]');
const friendInSpotlight = () => document.querySelector('[data-route] li [data-ring="new"]');

interface MarkText {
  readonly title?: string;
  readonly message: string;
}

const introduction: MarkText = {
  title: 'Introducing Spotlight',
  message: 'You can add & view your\nSpotlight drawings from here',
};
const noDrawing: MarkText = {
  title: 'View & Add to Spotlight',
  message: 'You can view & add your drawings to\nSpotlight from here',
};
const ownDrawing: MarkText = {
  title: 'You added a drawing to Spotlight',
  message: 'View & Add your drawings to\nSpotlight from here',
};
const friend: MarkText = { message: "Tap here to view your\nfriend's Spotlight" };

/** Shows players once where Spotlight is. */
export async function spotlightMarks(): Promise<Show | undefined> {
  const progress = service(FtueProgressService);
  const isDone = (step: FtueStep) => progress.doneSteps.includes(step);
  if (!appNavigator.hasRoute('/spotLight') || isDone(FtueStep.spotlightHomeFtue)) return undefined;
  const { currentPlayer, playerId } = service(OwnPlayer);
  const level = currentPlayer.user.level ?? 0;
  const show = (text: MarkText, find: () => Element | null, step: FtueStep): Show | undefined => {
    if (!find()) return undefined;
    return () => {
      const target = find();
      showCoachOverlay(<SpotlightMark target={target} {...text} />, target);
      delayed(readingTime, hideCoachOverlay);
      progress.markFtueStepDone(step);
    };
  };
  if (level >= introductionLevel) return show(introduction, profileTab, FtueStep.spotlightHomeFtue);
  const own = await firstValueFrom(service(SpotlightService).liveSpotlightEntriesOf(playerId));
  if (own.length > 0 || isDone(FtueStep.spotlightFtue)) {
    return show(own.length > 0 ? ownDrawing : noDrawing, profileTab, FtueStep.spotlightHomeFtue);
  }
  const isFriendDue = level === friendLevel && !isDone(FtueStep.spotlightFriendFtue);
  return isFriendDue ? show(friend, friendInSpotlight, FtueStep.spotlightFriendFtue) : undefined;
}
