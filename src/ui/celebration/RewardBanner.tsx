import { type Ref, useImperativeHandle, useRef } from 'react';
import { DelayedRender } from '../motion/DelayedRender';
import type { Motion } from '../motion/motions';
import { motions } from '../motion/motions';
import { play, unseen } from '../motion/play';
import { type FramePlayer, FrameSequence } from '../pictures/FrameSequence';
import { picture } from '../pictures/picture';
import styles from './RewardBanner.module.css';

export interface RewardBannerHandle {
  show(): Promise<void>;
  /** Moves the amount aside and shows the experience. */
  showXp(): Promise<void>;
  /** Icons from which amount and experience fly to their counters. */
  readonly amountIcon: Element | null;
  readonly xpIcon: Element | null;
}

interface RewardBannerProps {
  /** Left out when only experience was won. */
  readonly amount?: number;
  readonly unit?: 'coins' | 'points';
  readonly isLoss?: boolean;
  readonly xp?: number;
  readonly ref: Ref<RewardBannerHandle>;
}

const appear: Motion = {
  frames: [
    { opacity: 0, scale: '1.2' },
    { opacity: 1, scale: '1' },
  ],
  duration: 200,
};
const ribbon: Motion = {
  frames: [
    { opacity: 0, scale: '1.2' },
    { opacity: 1, scale: '1.2', offset: 0.5 },
    { opacity: 1, scale: '1' },
  ],
  duration: 400,
};

/** Shrinks high numbers and enlarged text, so that both groups have room in the row and a gap between them. */
function fitSideBySide(row: HTMLElement | null, ...groups: ReadonlyArray<HTMLElement | null>): void {
  if (!row) return;
  const width = groups.reduce((sum, group) => sum + (group?.offsetWidth ?? 0), 0);
  const room = row.clientWidth * 0.9;
  if (width > room) row.style.setProperty('--fit', String(room / width));
}

const unitPictures = { coins: 'coin_icn', points: 'groups/group_points_icn' } as const;

/** A splash of paint with what was won or lost. */
export function RewardBanner({ amount, unit = 'coins', isLoss = false, xp = 0, ref }: RewardBannerProps) {
  const splash = useRef<HTMLDivElement>(null);
  const frames = useRef<FramePlayer>(null);
  const amounts = useRef<HTMLDivElement>(null);
  const crest = useRef<HTMLImageElement>(null);
  const amountGroup = useRef<HTMLSpanElement>(null);
  const xpGroup = useRef<HTMLSpanElement>(null);
  const amountIcon = useRef<HTMLImageElement>(null);
  const xpIcon = useRef<HTMLImageElement>(null);

  useImperativeHandle(
    ref,
    () => ({
      async show() {
        await play(splash, appear);
        await frames.current?.play();
        fitSideBySide(amounts.current, amountGroup.current, xpGroup.current);
        await play(amounts, { ...motions.fade, duration: 200 });
        await play(crest, ribbon);
      },
      async showXp() {
        const [row, group] = [amounts.current, amountGroup.current];
        const way = row && group ? (row.clientWidth - group.offsetWidth) / 2 : 0;
        await play(group, {
          frames: [{ translate: '0 0' }, { translate: `${way}px 0` }],
          duration: 200,
          easing: 'ease-out',
        });
        await play(xpGroup, motions.pop, { delay: 200, duration: 200 });
      },
      get amountIcon() {
        return amountIcon.current;
      },
      get xpIcon() {
        return xpIcon.current;
      },
    }),
    [],
  );

  return (
    <div className={styles.banner}>
      <div ref={splash} style={unseen} className={styles.splash}>
        <FrameSequence
          ref={frames}
          name="reward_bg_frame_"
          duration={200}
          tint={isLoss ? '#d74747' : '#c23eff'}
          className={styles.paint}
        />
      </div>
      <DelayedRender by={50}>
        <div ref={amounts} style={unseen} className={styles.amounts}>
          <span ref={xpGroup} style={unseen} className={amount === undefined ? '' : styles.xp}>
            {xp}
            <img ref={xpIcon} src={picture('xp_reward_icn')} alt=" experience" />
          </span>
          {amount !== undefined && (
            <span ref={amountGroup} className={styles.amount}>
              {amount}
              <img ref={amountIcon} src={picture(unitPictures[unit])} alt={` ${unit}`} />
            </span>
          )}
        </div>
      </DelayedRender>
      <img
        ref={crest}
        style={unseen}
        className={styles.ribbon}
        src={picture(isLoss ? 'you_lost_ribbon' : 'reward_banner')}
        alt={isLoss ? 'You lost' : 'You won'}
      />
    </div>
  );
}
