import { type Ref, useImperativeHandle, useRef } from 'react';
import { type RewardContents, type RewardItem, rewardItems } from '../records/RewardContents';
import type { Choreography } from '../ui/motion/Choreography';
import { type Motion, motions } from '../ui/motion/motions';
import { offsetBetween } from '../ui/motion/offsetBetween';
import { Reveal, type RevealHandle } from '../ui/motion/Reveal';
import { type FramePlayer, FrameSequence } from '../ui/pictures/FrameSequence';
import { mysteryBoxFilm } from '../ui/pictures/mysteryBox';
import styles from './MysteryBoxReveal.module.css';
import { RewardCountTile } from './RewardCountTile';

export interface MysteryBoxRevealHandle {
  /** Animates the box: it flies in from `from`, opens, and its rewards rise out of it. The last reward stays. */
  play(scene: Choreography, from: Element | null | undefined): Promise<void>;
  hide(): Promise<void>;
}

interface MysteryBoxRevealProps {
  /** Box from 1 (copper) to 5 (pearl). */
  readonly tier: number;
  readonly reward: RewardContents;
  readonly ref: Ref<MysteryBoxRevealHandle>;
}

const openTime = 300;

const beat: Motion = {
  frames: [0, 1, 0, 1, 0].map((big) => ({ scale: big ? '1.12' : '1' })),
  duration: 1000,
  easing: 'ease-in-out',
};

/** Bombs come out before coins. */
const placeOf = ({ picture }: RewardItem): number => (picture === 'shop_bomb_icn_large' ? 0 : 1);

export function MysteryBoxReveal({ tier, reward, ref }: MysteryBoxRevealProps) {
  const layer = useRef<RevealHandle>(null);
  const box = useRef<HTMLDivElement>(null);
  const film = useRef<FramePlayer>(null);
  const title = useRef<RevealHandle>(null);
  const tiles = useRef<(RevealHandle | null)[]>([]);
  const items = rewardItems(reward).toSorted((one, other) => placeOf(one) - placeOf(other));

  useImperativeHandle(
    ref,
    () => ({
      hide: async () => layer.current?.hide(),
      async play(scene, from) {
        void layer.current?.show();
        scene.hurryOnTap();
        scene.sound('audio/shuffle_tiles.mp3');
        await scene.play(box, { frames: flight(from, box.current), duration: 700, easing: 'ease-in-out' });
        await scene.play(box, beat);
        scene.sound('audio/mystery_open.mp3');
        await scene.step(film.current?.play());
        await scene.wait(openTime);
        void title.current?.show();
        const risen = tiles.current.filter((tile) => tile !== null);
        for (const [at, tile] of risen.entries()) {
          scene.hurryOnTap();
          scene.sound('audio/ftue_bubble_pops.mp3', -1);
          await scene.step(tile.show());
          await scene.wait(900);
          if (at < risen.length - 1) await scene.step(tile.hide());
        }
      },
    }),
    [],
  );

  return (
    <Reveal ref={layer} motion={motions.fade} className={styles.layer}>
      <div ref={box} className={styles.box}>
        <FrameSequence ref={film} name={mysteryBoxFilm(tier)} duration={openTime} className={styles.film} />
      </div>
      {items.map((item, at) => (
        <Reveal
          key={item.name}
          ref={(tile) => {
            tiles.current[at] = tile;
          }}
          motion={rise}
          className={styles.reward}
        >
          <RewardCountTile {...item} />
        </Reveal>
      ))}
      <Reveal ref={title} motion={motions.fade} className={styles.title}>
        Rewards
      </Reveal>
    </Reveal>
  );
}

const rise: Motion = {
  frames: [
    { translate: '0 calc(90 * var(--u))', scale: '0', opacity: 0 },
    { translate: '0 0', scale: '1', opacity: 1 },
  ],
  duration: 600,
  easing: 'cubic-bezier(0.34, 1.56, 0.64, 1)',
};

/** Returns the flight of the box, small at first, from its place on the bar to the middle. */
function flight(from: Element | null | undefined, box: Element | null): Keyframe[] {
  const end = { translate: '0 0', scale: '1', opacity: 1 };
  const offset = offsetBetween(from, box);
  if (!offset) return [{ ...end, opacity: 0 }, end];
  const { x, y } = offset;
  return [
    { translate: `${x}px ${y}px`, scale: '0.3', opacity: 0 },
    { translate: `${x}px ${y}px`, scale: '0.6', opacity: 1, offset: 0.5 },
    end,
  ];
}
