import type { ReactNode } from 'react';
import { firstValueFrom } from 'rxjs';
import { FtueProgressService, FtueStep } from '../../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { SpotlightService } from '../../registry/contracts/SpotlightService';
import { service } from '../../registry/services';
import { showCoachHint } from '../../ui/coach/showCoachHint';
import { appNavigator } from '../../ui/navigation/Navigator';
import type { Show } from './HomePopup';

const introductionLevel = 5;
const friendLevel = 4;

/** Where each mark points. */
const profileTab = () => document.querySelector('[data-place="spotlight"]');
const friendInSpotlight = () => document.querySelector('[data-route] li [data-ring="new"]');

const titled = (title: string, message: string): ReactNode => (
  <>
    <b>{title}</b>
    {message}
  </>
);
const introduction = titled('Introducing Spotlight', 'You can add & view your\nSpotlight drawings from here');
const noDrawing = titled(
  'View & Add to Spotlight',
  'You can view & add your drawings to\nSpotlight from here',
);
const ownDrawing = titled(
  'You added a drawing to Spotlight',
  'View & Add your drawings to\nSpotlight from here',
);
const friend = "Tap here to view your\nfriend's Spotlight";

/** Shows players once where Spotlight is. */
export async function spotlightMarks(): Promise<Show | undefined> {
  const progress = service(FtueProgressService);
  const isDone = (step: FtueStep) => progress.doneSteps.includes(step);
  if (!appNavigator.hasRoute('/spotLight') || isDone(FtueStep.spotlightHomeFtue)) return undefined;
  const { currentPlayer, playerId } = service(OwnPlayer);
  const level = currentPlayer.user.level ?? 0;
  const show = (text: ReactNode, find: () => Element | null, step: FtueStep): Show | undefined => {
    if (!find()) return undefined;
    return () => {
      showCoachHint(text, find());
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
