import type { ReactNode } from 'react';
import { Timestamp } from '../backend/Timestamp';
import { firstEventLevel, isFinished, isUpcoming } from '../data/events/eventRules';
import { type EventEntry, isRiddle } from '../records/events/EventRecord';
import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { service } from '../registry/services';
import { ButtonFace } from '../ui/buttons/ButtonFace';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FitText } from '../ui/frame/FitText';
import { picture } from '../ui/pictures/picture';
import { useTabletLayout } from '../ui/useTabletLayout';
import { EventTitle, eventPicture, TokenImage } from './EventImage';
import styles from './EventTabCard.module.css';
import { eventCountdownText } from './eventCountdownText';
import { openEvent } from './eventNavigation';
import { MilestoneBar } from './MilestoneBar';

interface EventTabCardProps {
  readonly entry: EventEntry;
  readonly playerLevel: number;
}

type CardState = 'running' | 'upcoming' | 'finished' | 'locked';

/** Shows one event. While there is something to play, the whole card is a button. */
export function EventTabCard({ entry, playerLevel }: EventTabCardProps) {
  const { event, progress } = entry;
  const isTablet = useTabletLayout();
  const now = Timestamp.now();
  const state: CardState = isUpcoming(event, now)
    ? 'upcoming'
    : playerLevel < firstEventLevel
      ? 'locked'
      : isFinished(entry)
        ? 'finished'
        : 'running';
  const ground = isTablet
    ? picture(isRiddle(event) ? 'riddle_me_this_ipad' : 'guess_rush_ipad')
    : eventPicture(event.assets.bgImg);
  return (
    <SoundButton className={styles.card} disabled={state !== 'running'} onTap={() => openEvent(entry)}>
      <div className={styles.scene} style={{ backgroundImage: `url("${ground}")` }}>
        <div className={styles.news}>
          {state === 'running' && (
            <div className={styles.flag}>
              LEVEL{' '}
              <b>
                {progress.level}/{event.data.levelCount}
              </b>
            </div>
          )}
          {(state === 'running' || state === 'upcoming') && (
            <EventCountdownChip text={eventCountdownText(event, now)} />
          )}
        </div>
        <EventTitle name={event.assets.titleImg} alt={event.title} className={styles.title} />
        <p>
          {isRiddle(event)
            ? 'Don your detective hat and solve riddles!'
            : 'Guess fast to win tokens & earn rewards!'}
        </p>
      </div>
      <div className={styles.footer}>{footers[state](entry)}</div>
    </SoundButton>
  );
}

const EventCountdownChip = ({ text }: { text: string }) => (
  <div className={styles.ends}>
    <img src={picture('icons/clock')} alt="" />
    <FitText>{text}</FitText>
  </div>
);

const footers: Readonly<Record<CardState, (entry: EventEntry) => ReactNode>> = {
  running: ({ event, progress, isStarted }) => (
    <>
      <MilestoneBar event={event} tokens={progress.token} opened={progress.milestone} />
      <ButtonFace label={isStarted ? 'PLAY' : 'START EVENT'} className={styles.play} />
    </>
  ),
  upcoming: () => (
    <img className={styles.soon} src={picture('guess_rush/coming_soon_img')} alt="Coming soon" />
  ),
  finished: (entry) => (
    <>
      <EventScoreView {...entry} />
      <div className={styles.chip}>
        <img src={picture('tick_icn')} alt="" />
        <FitText>COMPLETED!</FitText>
      </div>
    </>
  ),
  locked: () => (
    <div className={styles.chip}>
      <img src={picture('guess_rush/lock_icn')} alt="" />
      <FitText>UNLOCKS AT LEVEL {firstEventLevel}</FitText>
    </div>
  ),
};

/** Number of the first event of a kind that can be compared with an earlier one. */
const firstComparison = 2;

function EventScoreView({ event, progress: { token } }: EventEntry) {
  const best = service(LevelProgressionService).bestScore(event.type);
  const isBest = token >= best.score;
  const score = (label: string, count: number, tag?: string) => (
    <div className={styles.score}>
      {label}
      <b>
        {count}
        <TokenImage name={event.assets.collectibleImg} alt="tokens" />
      </b>
      {tag && <i>{tag}</i>}
    </div>
  );
  return (
    <div className={styles.scores}>
      {score('YOUR SCORE', token, isBest && best.version >= firstComparison ? 'NEW BEST' : undefined)}
      {!isBest && score('YOUR BEST', best.score)}
    </div>
  );
}
