import { useEffect, useEffectEvent, useRef } from 'react';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { FtueProgressService } from '../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { SpotlightService } from '../registry/contracts/SpotlightService';
import { service } from '../registry/services';
import { longTimeOfDay } from '../state/calendar';
import { useBloc } from '../state/useBloc';
import { delayed } from '../state/waits';
import { SoundButton } from '../ui/buttons/SoundButton';
import { showCoachHint } from '../ui/coach/showCoachHint';
import { hideCoachOverlay } from '../ui/coachOverlay';
import { LongText } from '../ui/frame/LongText';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import type { PageProps } from '../ui/navigation/Navigator';
import { useBackHandler, useHolder, useInSight } from '../ui/navigation/pageHooks';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import { showToast } from '../ui/overlays/toasts';
import { useClose } from '../ui/overlays/useClose';
import { useCover } from '../ui/overlays/useCover';
import { picture } from '../ui/pictures/picture';
import { pluralize } from '../ui/text';
import { AuthorCard, PlayButton } from './AuthorCard';
import { PageBars } from './PageBars';
import { ReactionBar } from './ReactionBar';
import { type Hold, SpotlightBloc } from './SpotlightBloc';
import { SpotlightIntro } from './SpotlightIntro';
import styles from './SpotlightPage.module.css';
import { SpotlightStage } from './SpotlightStage';
import { otherViewers, showViews } from './showViews';

/** Shows a player's Spotlight: their chosen drawings, one by one. */
export default function SpotlightPage({
  args: [ownerId, newest, source, added = 0],
}: PageProps<'/spotLight'>) {
  const { playerId } = service(OwnPlayer);
  const isOwn = ownerId === playerId;
  const bloc = useHolder(
    () =>
      new SpotlightBloc({
        ownerId,
        playerId,
        newest: added || newest,
        spotlight: service(SpotlightService),
        onFailure: showToast,
      }),
  );
  const state = useBloc(bloc);
  const { items, index, isOver } = state;
  const item = items?.[index];
  const body = useRef<HTMLDivElement>(null);
  const isChoosing = state.holds.includes('reactions') && !state.reaction;
  const reactionBar = useCover(isChoosing);
  const hold = (why: Hold, isOn: boolean) => bloc.add({ type: 'HoldPage', why, isOn });
  useBackHandler(() => {
    if (isChoosing) hold('reactions', false);
    return isChoosing;
  });
  /** Pauses the page while a popup is open. */
  const during = async (popup: Promise<unknown>) => {
    hideCoachOverlay();
    hold('popup', true);
    await popup;
    hold('popup', false);
  };

  const close = useClose();
  const closeAtEnd = useEffectEvent(close);
  useEffect(() => {
    if (isOver) closeAtEnd();
  }, [isOver]);
  const isInSight = useInSight();
  useEffect(() => bloc.add({ type: 'HoldPage', why: 'away', isOn: !isInSight }), [bloc, isInSight]);
  useIntroduction(item !== undefined, async () => {
    await during(showPopup(<SpotlightIntro />).closed);
    if (isOwn) showCoachHint('You just added your first spotlight', body);
    else showCoachHint('Tap here to react to the drawing', reactionBar);
  });

  if (!items || !item) {
    return <div className={styles.page}>{!isOver && <LoadingSpinner size={40} />}</div>;
  }
  const openViews = () => during(showViews(item.entry));
  const askToRemove = () =>
    during(
      showPopup(
        <AppPopup
          title="Are you sure?"
          message="Your drawing will be removed from the Spotlight"
          image="popup_trash"
          buttonLabel="YES"
          onButton={() => bloc.add({ type: 'RemoveDrawing', id: item.id })}
          isHarmful
          secondaryLabel="NO"
          height={240}
        />,
      ).closed,
    );
  const time = longTimeOfDay(item.entry.addedAt.toDate());
  const views = otherViewers(item.entry, playerId).length;
  return (
    <div className={styles.page}>
      <header className={styles.header} data-own={isOwn || undefined}>
        {isOwn && <PlayerPhoto playerId={playerId} size={40} />}
        <h1>
          <LongText>{isOwn ? 'Your Spotlight' : 'Spotlight'}</LongText>
          <small>{time}</small>
        </h1>
        {isOwn && (
          <SoundButton label="Remove from Spotlight" className={styles.tool} onTap={askToRemove}>
            <img src={picture('groups/spotlight_delete_icn')} alt="" />
          </SoundButton>
        )}
        <SoundButton label="Close" className={styles.close} onTap={() => close()}>
          <img src={picture('btn_popup_close')} alt="" />
        </SoundButton>
      </header>
      {!isOwn && <AuthorCard playerId={ownerId} source={source} during={during} />}
      <div ref={body} className={styles.body}>
        <SpotlightStage bloc={bloc} onOpenViews={isOwn ? openViews : undefined} />
        <PageBars
          items={items}
          index={index}
          duration={service(SpotlightService).pageDuration}
          isHeld={state.holds.length > 0}
          onEnd={() => bloc.add({ type: 'StepSpotlightPage', by: 1 })}
        />
      </div>
      {isOwn ? (
        <>
          <SoundButton className={styles.views} disabled={views === 0} onTap={openViews}>
            <svg viewBox="0 0 24 24" aria-hidden>
              <path d="m6 15 6-6 6 6" />
            </svg>
            <span>
              <img src={picture('groups/spotlight_views_icn')} alt="Views" />
              {views}
            </span>
          </SoundButton>
          {added > 0 && (
            <p className={styles.added} role="status">
              You added {added} {pluralize('drawing', added)} to Spotlight
            </p>
          )}
        </>
      ) : (
        <>
          <section ref={reactionBar} className={styles.reactions} aria-label="Reactions">
            <ReactionBar
              isOpen={isChoosing}
              onOpen={(isOpen) => {
                hideCoachOverlay();
                hold('reactions', isOpen);
              }}
              onReact={(reaction) => bloc.add({ type: 'ReactToSpotlight', reaction })}
            />
          </section>
          <PlayButton playerId={ownerId} source={source} />
        </>
      )}
    </div>
  );
}

const firstLook = 1000;

/** Explains Spotlight and where to tap, once on each phone. */
function useIntroduction(isReady: boolean, introduce: () => Promise<void>): void {
  const introduceNow = useEffectEvent(introduce);
  useEffect(() => {
    const steps = service(FtueProgressService);
    if (!isReady || !steps.isSpotlightFtuePending) return;
    return delayed(firstLook, () => {
      steps.markSpotlightFtueDone();
      void introduceNow();
    });
  }, [isReady]);
  useEffect(() => hideCoachOverlay, []);
}
