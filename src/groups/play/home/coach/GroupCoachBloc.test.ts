import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FtueProgressService, FtueStep } from '../../../../registry/contracts/FtueProgressService';
import { openPlayerScope } from '../../../../registry/services';
import type { CoachFacts } from './coachSteps';
import { GroupCoachBloc } from './GroupCoachBloc';

let done: FtueStep[];
beforeEach(() => {
  vi.useFakeTimers();
  done = [];
  const markFtueStepDone = (step: FtueStep) => void done.push(step);
  openPlayerScope().register(FtueProgressService, { markFtueStepDone } as FtueProgressService);
});
afterEach(() => void vi.useRealTimers());

function openHome(mustWait = false) {
  const facts = (): CoachFacts => ({
    done,
    isFull: false,
    moves: 0,
    isRacing: true,
    hasNewSpotlight: true,
    mustWait,
  });
  const coach = new GroupCoachBloc();
  const steps: unknown[] = [];
  coach.changes.subscribe(({ step }) => steps.push(step));
  const visit = (number: number) => {
    coach.add({ type: 'MaySpeakEvent', visit: number, facts });
    vi.advanceTimersByTime(500);
  };
  return { coach, steps, visit };
}

test('new players see one step per visit, and none while other news are showing', () => {
  done = [FtueStep.groupLobbyFtue];
  const { coach, steps, visit } = openHome();
  visit(0);
  coach.add({ type: 'MustWaitEvent' });
  vi.advanceTimersByTime(5000);
  expect(steps).toEqual([undefined]);

  visit(0);
  vi.advanceTimersByTime(5000);
  expect(done).not.toContain(FtueStep.groupCanvasFtue);
  coach.add({ type: 'UnderstoodEvent' });
  visit(0);
  vi.advanceTimersByTime(5000);
  expect(steps).toEqual([undefined, 'canvas', undefined]);

  visit(1);
  vi.advanceTimersByTime(5000);
  expect(steps).toEqual([undefined, 'canvas', undefined, 'race']);
  // Shows once, even if the player leaves the page without a tap on it.
  expect(done).toContain(FtueStep.groupWeeklyRaceFtue);
});

test('newcomers with nothing to play learn in the same visit that there are more canvases', () => {
  const { coach, steps, visit } = openHome(true);
  visit(0);
  vi.advanceTimersByTime(500);
  coach.add({ type: 'UnderstoodEvent' });
  visit(0);
  vi.advanceTimersByTime(5000);
  expect(steps).toEqual([undefined, 'lobby', undefined, 'canvas']);
});
