import { serviceKey } from '../Registry';

/** Hints and practice steps that are shown once, with the name under which each is stored. */
export const FtueStep = {
  skipFtue: 'skip_ftue',
  drawFtue: 'draw_ftue',
  guessFtue: 'guess_ftue',
  inspirationFtue: 'inspiration_ftue',
  traceInspirationFtue: 'trace_inspiration_ftue',
  spotlightHomeFtue: 'spotlight_home_ftue',
  spotlightFtue: 'spotlight_ftue',
  spotlightAddDrawingFtue: 'spotlight_add_drawing_ftue',
  spotlightFriendFtue: 'spotlight_friend_ftue',
  groupLobbyFtue: 'group_entry_ftue',
  groupSlotsFtue: 'group_slots_ftue',
  groupPointsFtue: 'group_points_ftue',
  groupCanvasFtue: 'group_canvas_ftue',
  groupWeeklyRaceFtue: 'group_weekly_race_ftue',
  groupInviteFriendsFtue: 'group_invite_friends_ftue',
} as const;
export type FtueStep = (typeof FtueStep)[keyof typeof FtueStep];

export interface FtueProgressService {
  /** Number of starts of the app on this device, this one included. */
  readonly startCount: number;
  readonly doneSteps: readonly FtueStep[];
  markFtueStepDone(step: FtueStep): void;
  markSpotlightFtueDone(): void;
  readonly isSpotlightFtuePending: boolean;
  /** True if the player skipped the practice game and hasn't been shown how to draw yet. */
  readonly shouldShowDrawTutorial: boolean;
}
export const FtueProgressService = serviceKey<FtueProgressService>('FtueProgressService');
