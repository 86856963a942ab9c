import { type Ref, useImperativeHandle, useRef } from 'react';
import { rewardItems } from '../../records/RewardContents';
import { AudioService } from '../../registry/contracts/AudioService';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { delayed } from '../../state/waits';
import { RewardStarBurst } from '../decorations/ParticleBurst';
import { SpinningLight } from '../decorations/SpinningLight';
import type { Choreography } from '../motion/Choreography';
import { motions } from '../motion/motions';
import { Reveal, type RevealHandle } from '../motion/Reveal';
import { picture } from '../pictures/picture';
import { BadgeTile, type BadgeTileHandle, leap } from './BadgeTile';
import styles from './LevelUpCard.module.css';
import { RewardColorPackTile } from './RewardColorPackTile';

export interface LevelUpCardHandle {
  /** Celebrates the level, shows its rewards one by one, and hides the card again. */
  play(scene: Choreography): Promise<void>;
}

interface LevelUpCardProps {
  readonly result: ProgressResult;
  readonly ref: Ref<LevelUpCardHandle>;
}

/** Covers the result screen after a level-up. Invisible until `play` is called. */
export function LevelUpCard({ result, ref }: LevelUpCardProps) {
  const { leveledUp, nextLevel, reward } = result;
  const items = reward ? rewardItems(reward) : [];
  const pack = reward?.colorPack?.colors.length ? reward.colorPack : undefined;
  const card = useRef<RevealHandle>(null);
  const effect = useRef<RevealHandle>(null);
  const plate = useRef<RevealHandle>(null);
  const badgePanel = useRef<RevealHandle>(null);
  const badge = useRef<BadgeTileHandle>(null);
  const title = useRef<RevealHandle>(null);
  const shownItems = useRef<(RevealHandle | null)[]>([]);
  const colors = useRef<RevealHandle>(null);
  const packName = useRef<RevealHandle>(null);

  useImperativeHandle(
    ref,
    () => ({
      async play(scene) {
        const audio = service(AudioService);
        let silence = () => {};
        await scene.step(card.current?.show());
        if (plate.current) {
          scene.sound('audio/ftue_born_artist.mp3', -1);
          silence = delayed(3000, () => scene.sound('audio/magic_wand.mp3', 1));
          void plate.current.show();
        }
        void effect.current?.show();
        await scene.wait(1500);
        await scene.step(plate.current?.hide());

        if (badge.current) {
          scene.sound('audio/ftue_bubble_pops.mp3', 1);
          void badgePanel.current?.show();
          await scene.step(badge.current.show());
          await scene.wait(1500);
          await scene.step(badgePanel.current?.hide());
        }

        const rewards = shownItems.current.filter((item) => item !== null);
        for (const [index, item] of rewards.entries()) {
          audio.playSoundAfter(50, 'audio/ftue_bubble_pops.mp3', 1);
          void item.show();
          if (index === 0) await scene.step(title.current?.show());
          await scene.wait(1500);
          if (index === rewards.length - 1) void title.current?.hide();
          await scene.step(item.hide({ duration: 150 }));
        }

        if (colors.current) {
          audio.playSoundAfter(50, 'audio/ftue_bubble_pops.mp3', 1);
          void colors.current.show();
          await scene.step(packName.current?.show());
          await scene.wait(2500);
          void colors.current.hide();
          await scene.step(packName.current?.hide());
        }
        // A player in a hurry is further on before the last sound is due.
        silence();
        await scene.step(card.current?.hide());
      },
    }),
    [],
  );

  return (
    <Reveal ref={card} motion={motions.fade} className={styles.card}>
      <div className={styles.middle}>
        <Reveal ref={effect} className={styles.spot}>
          <SpinningLight />
          <RewardStarBurst />
        </Reveal>
        {leveledUp && (
          <Reveal ref={plate} className={styles.spot}>
            <div className={styles.plate} style={{ backgroundImage: `url(${picture('levelup_new_img')})` }}>
              <span>LEVEL</span>
              <b className={nextLevel < 100 ? '' : styles.long}>{nextLevel}</b>
            </div>
          </Reveal>
        )}
        {reward?.badge && (
          <Reveal ref={badgePanel} motion={motions.fade} className={styles.spot}>
            <BadgeTile ref={badge} badge={reward.badge} label={reward.title} isNew />
          </Reveal>
        )}
        {items.map(({ picture: icon, count, name }, index) => (
          <Reveal
            key={name}
            ref={(item) => {
              shownItems.current[index] = item;
            }}
            motion={leap}
            className={styles.spot}
          >
            <div className={styles.item}>
              <img src={picture(icon)} alt={name} />
              <b>{count}</b>
            </div>
          </Reveal>
        ))}
        <Reveal ref={title} motion={motions.fade} className={styles.title}>
          Rewards
        </Reveal>
        {pack && (
          <div className={styles.spot}>
            <RewardColorPackTile pack={pack} swatches={colors} texts={packName} />
          </div>
        )}
      </div>
      <img className={styles.cheer} src={picture('pencilo')} alt="" />
    </Reveal>
  );
}
