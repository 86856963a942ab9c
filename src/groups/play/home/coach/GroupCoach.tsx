import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react';
import { racePointsOf } from '../../../../data/groups/goalRules';
import { isGroupFull } from '../../../../data/groups/groupLimits';
import { isGroupMember } from '../../../../data/groups/membershipRules';
import type { Group } from '../../../../records/groups/Group';
import { FtueProgressService } from '../../../../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../../../../registry/contracts/OwnPlayer';
import { service } from '../../../../registry/services';
import { useBloc } from '../../../../state/useBloc';
import { CoachSpot } from '../../../../ui/coach/CoachSpot';
import { showCoachHint } from '../../../../ui/coach/showCoachHint';
import { LongText } from '../../../../ui/frame/LongText';
import { Entrance } from '../../../../ui/motion/Entrance';
import { motions } from '../../../../ui/motion/motions';
import { useHolder } from '../../../../ui/navigation/pageHooks';
import { useCover } from '../../../../ui/overlays/useCover';
import { type FramePlayer, FrameSequence } from '../../../../ui/pictures/FrameSequence';
import { picture } from '../../../../ui/pictures/picture';
import { scaleToScreen } from '../../../../ui/units';
import { useMembers } from '../../../membership/useMembers';
import { useRaces } from '../../useGoals';
import type { GroupHomeBloc } from '../GroupHomeBloc';
import type { CoachFacts, CoachStep } from './coachSteps';
import styles from './GroupCoach.module.css';
import { GroupCoachBloc } from './GroupCoachBloc';

interface GroupCoachProps {
  readonly bloc: GroupHomeBloc;
  readonly group: Group;
  /** True while no popup or news is showing. */
  readonly isFree: boolean;
  /** Number of the visit to this page. Each visit shows one explanation. */
  readonly visit: number;
  readonly onBusy: (isBusy: boolean) => void;
}

/** Milliseconds until a step can be read. Taps before that were meant for what it covers. */
const readableAfter = 500;

/** Explains a group's home to new players, one step per visit. */
export function GroupCoach({ bloc, group, isFree, visit, onBusy }: GroupCoachProps) {
  const coach = useHolder(() => new GroupCoachBloc());
  const step = useBloc(coach, (state) => state.step);
  // The Spotlight hint closes by itself and covers nothing.
  const isBusy = step !== undefined && step !== 'spotlight';
  const page = useCover<HTMLDivElement>(isBusy);
  const member = useMembers(group.id).find(({ playerId }) => playerId === service(OwnPlayer).playerId);
  const isMember = isGroupMember(group, service(OwnPlayer).playerId);
  const isKnown = useBloc(bloc, (state) => state.canvases !== undefined);
  const racePoints = racePointsOf(useRaces(group.id) ?? [], service(OwnPlayer).playerId);

  useEffect(() => {
    if (!isFree || !isMember || !member || !isKnown) return coach.add({ type: 'MustWaitEvent' });
    const facts = (): CoachFacts => ({
      done: service(FtueProgressService).doneSteps,
      isFull: isGroupFull(group),
      moves: member.drawingCount + member.guessCount,
      isRacing: racePoints > 0 && find(page.current, 'race') !== undefined,
      hasNewSpotlight: findSpotlight(page.current) !== undefined,
      mustWait: bloc.state.canvases?.[bloc.state.index]?.state === 'draw',
    });
    coach.add({ type: 'MaySpeakEvent', visit, facts });
  }, [bloc, coach, isFree, isMember, isKnown, member, racePoints, visit, group, page]);
  useEffect(() => {
    if (step === 'invite') scrollTo(find(page.current, 'invite'));
    if (step !== 'spotlight') return;
    const friend = findSpotlight(page.current);
    scrollTo(friend);
    showCoachHint("Tap here to view your\nfriend's Spotlight", friend);
    coach.add({ type: 'UnderstoodEvent' });
  }, [coach, step, page]);
  useEffect(() => onBusy(isBusy), [isBusy, onBusy]);
  const shownAt = useRef(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step has its own time
  useEffect(() => {
    shownAt.current = performance.now();
  }, [step]);

  const end = () => {
    if (performance.now() - shownAt.current < readableAfter) return;
    coach.add({ type: 'UnderstoodEvent' });
    if (step === 'lobby') bloc.add({ type: 'CoachingEvent', isOn: true });
  };
  return (
    <div ref={page} className={styles.page} data-busy={isBusy || undefined}>
      {isBusy && <Step step={step} page={page.current} />}
      {isBusy && <button type="button" className={styles.heard} aria-label="Got it" onClick={end} />}
    </div>
  );
}

/** Returns the element that a step explains. */
const find = (page: Element | null, part: string): Element | undefined =>
  page?.parentElement?.querySelector(`[data-coach="${part}"]`) ?? undefined;

/** Returns the avatar of a member with unseen drawings in Spotlight. */
const findSpotlight = (page: Element | null): Element | undefined =>
  page?.parentElement?.querySelector('[data-friend] [data-ring="new"]') ?? undefined;

/** The row of players may be longer than the screen. */
const scrollTo = (tile: Element | undefined): void =>
  tile?.scrollIntoView({ block: 'nearest', inline: 'center' });

function Step({
  step,
  page,
}: {
  readonly step: Exclude<CoachStep, 'spotlight'>;
  readonly page: Element | null;
}) {
  switch (step) {
    case 'lobby':
      return (
        <div className={styles.dim}>
          <Bubble title="Group Lobby" hasFigure>
            Use this space to play and interact with friends in this group.
          </Bubble>
        </div>
      );
    case 'canvas':
      return (
        <CoachSpot target={find(page, 'canvas')} radius={scaleToScreen(20)}>
          <CanvasesExplained />
        </CoachSpot>
      );
    case 'invite':
      return (
        <CoachSpot target={find(page, 'invite')} radius={scaleToScreen(16)}>
          <Bubble title="Invite Friends" place="invite">
            Missing someone? Use this button to add your friends to the group
          </Bubble>
        </CoachSpot>
      );
    case 'race':
      return (
        <CoachSpot target={find(page, 'race')} radius={scaleToScreen(16)}>
          <Bubble title="Weekly Race" place="race">
            Earn points & compete against your friends in the weekly race for glory & rewards
          </Bubble>
        </CoachSpot>
      );
  }
}

interface BubbleProps {
  readonly title: string;
  readonly hasFigure?: boolean;
  /** Places the bubble below the explained element. Without it the bubble is in the middle and has a button. */
  readonly place?: 'invite' | 'race';
  readonly children: ReactNode;
}

function Bubble({ title, hasFigure, place, children }: BubbleProps) {
  const ribbon = { '--ribbon': `url("${picture('groups/group_ftue_ribbon')}")` } as CSSProperties;
  return (
    <Entrance motion={motions.pop} delay={0} className={styles.bubble} style={ribbon}>
      <div data-place={place} data-figure={hasFigure || undefined} role="status">
        <h2>
          <LongText>{title}</LongText>
        </h2>
        <p>{children}</p>
        {hasFigure && (
          <>
            <img src={picture('groups/group_ftue_welcome')} alt="" />
            <span className={styles.ok}>OK</span>
          </>
        )}
      </div>
    </Entrance>
  );
}

const loopTime = 1600;

function CanvasesExplained() {
  const film = useRef<FramePlayer>(null);
  useEffect(() => {
    const timer = setInterval(() => void film.current?.play(), loopTime);
    return () => clearInterval(timer);
  }, []);
  return (
    <Entrance motion={motions.fade} delay={0} className={styles.canvases}>
      <h2>Group Canvas</h2>
      <p>
        Your group has multiple canvases.
        <br />
        <b>SCROLL</b> through them to see what your friends are upto!
      </p>
      <FrameSequence ref={film} name="groups/canvas_anim_" duration={400} className={styles.film} />
    </Entrance>
  );
}
