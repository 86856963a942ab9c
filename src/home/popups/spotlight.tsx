import type { ReactNode } from 'react';
import { firstValueFrom } from 'rxjs';
import { unseenBy } from '../../records/SpotlightEntry';
import { FtueProgressService, FtueStep } from '../../registry/contracts/FtueProgressService';
import { GamesService } from '../../registry/contracts/GamesService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { SpotlightService } from '../../registry/contracts/SpotlightService';
import { service } from '../../registry/services';
import { inTime } from '../../state/waits';
import { newGameButton } from '../../tutorial/TutorialHomeHint';
import { elementRef } from '../../ui/coach/elementRef';
import { showCoachHint } from '../../ui/coach/showCoachHint';
import { ownSpotlight } from '../ownSpotlight';
import type { Due, Hint } from './HomePopup';

/** From this level on the general introduction shows, whether the player has used Spotlight or not. */
const spotlightLevel = 5;

const profileTab = elementRef('[data-home-tabs] > button:last-child');
/** Avatar of a player in the lists who has unseen drawings in Spotlight. */
const friendsRing = elementRef('li [data-ring="new"]');
/** Most opponents who are asked about. They are at the top of home's list. */
const maxAsked = 10;
/** Milliseconds. While offline, the other popups must not wait for the opponents' drawings. */
const maxWait = 3000;

const texts = {
  introduction: (
    <>
      <b>Introducing Spotlight</b>
      You can add & view your Spotlight drawings from here
    </>
  ),
  empty: (
    <>
      <b>View & Add to Spotlight</b>
      You can view & add your drawings to Spotlight from here
    </>
  ),
  added: (
    <>
      <b>You added a drawing to Spotlight</b>
      View & Add your drawings to Spotlight from here
    </>
  ),
} satisfies Record<string, ReactNode>;

async function hasNewFromFriends(): Promise<boolean> {
  const { playerId } = service(OwnPlayer);
  const games = await firstValueFrom(service(GamesService).gameList);
  const entries = games
    .slice(0, maxAsked)
    .map(({ opponentId }) => firstValueFrom(service(SpotlightService).liveSpotlightEntriesOf(opponentId)));
  return (await Promise.all(entries)).some((items) => unseenBy(playerId, items) > 0);
}

/** Points once at the profile tab, where the player's Spotlight is, and before that at a friend's Spotlight. */
export async function spotlight(): Promise<Due> {
  const steps = service(FtueProgressService);
  const { doneSteps } = steps;
  if (doneSteps.includes(FtueStep.spotlightHomeFtue)) return undefined;
  const point = (text: ReactNode): Hint => ({
    about: profileTab,
    show: () => {
      steps.markFtueStepDone(FtueStep.spotlightHomeFtue);
      showCoachHint(text, profileTab, newGameButton);
    },
  });
  const { level = 0 } = service(OwnPlayer).currentPlayer.user;
  if (level >= spotlightLevel) return point(texts.introduction);
  const count = ownSpotlight().length;
  if (count > 0) return point(texts.added);
  if (!steps.isSpotlightFtuePending) return point(texts.empty);
  const isDue = level === spotlightLevel - 1 && !doneSteps.includes(FtueStep.spotlightFriendFtue);
  if (!isDue || !(await inTime(maxWait, hasNewFromFriends()))) return undefined;
  return {
    about: friendsRing,
    show: () => {
      steps.markFtueStepDone(FtueStep.spotlightFriendFtue);
      showCoachHint("Tap here to view your\nfriend's Spotlight", friendsRing);
    },
  };
}
