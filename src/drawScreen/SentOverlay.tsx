import { type ReactNode, type Ref, useRef } from 'react';
import { AnimatedOkayButton } from '../drawing/AnimatedOkayButton';
import type { DrawingData } from '../records/DrawingData';
import { AudioService } from '../registry/contracts/AudioService';
import type { ProgressResult } from '../registry/contracts/LevelProgressionService';
import { service } from '../registry/services';
import { useEndWhenCovered } from '../rounds/useEndWhenCovered';
import { SpotlightAddButton } from '../sharing/SpotlightAddButton';
import { ResultStage, StageRays, stageContent } from '../ui/celebration/ResultStage';
import { LongText } from '../ui/frame/LongText';
import { LevelUpCard, type LevelUpCardHandle } from '../ui/levels/LevelUpCard';
import { SentTick, type SentTickHandle } from '../ui/levels/SentTick';
import { XpPanel, type XpPanelHandle } from '../ui/levels/XpPanel';
import type { Choreography } from '../ui/motion/Choreography';
import { DelayedRender, partsRendered } from '../ui/motion/DelayedRender';
import { type Motion, motions } from '../ui/motion/motions';
import { Reveal, type RevealHandle } from '../ui/motion/Reveal';
import { useChoreography } from '../ui/motion/useChoreography';
import { picture } from '../ui/pictures/picture';
import styles from './SentOverlay.module.css';
import { ShareItButton } from './ShareItButton';

const fromLeft: Motion = {
  frames: [
    { translate: '-10px 0', opacity: 0 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: 300,
};
const fromRight: Motion = {
  frames: [
    { translate: '10px 0', opacity: 0 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: 300,
};

interface Showable {
  show(): Promise<void>;
}

interface SentOverlayProps {
  readonly label: string;
  readonly recipient: string;
  readonly drawing: DrawingData;
  /** The drawing as a PNG. */
  readonly image: Promise<Uint8Array | undefined>;
  readonly progress?: ProgressResult;
  /** Celebrates a new level after the recipient has been shown, not before. */
  readonly recipientFirst?: boolean;
  readonly onOkay: () => unknown;
  /** Appears last at the lower edge, instead of Pencilo. */
  readonly below?: (ref: Ref<Showable>) => ReactNode;
}

/** Shown after a drawing was sent: its rewards and what to do next. A tap skips the pauses. */
export function SentOverlay({
  label: text,
  recipient,
  drawing,
  image,
  progress,
  recipientFirst = false,
  onOkay,
  below,
}: SentOverlayProps) {
  // Back must not lead to a sent drawing.
  useEndWhenCovered();
  const content = useRef<RevealHandle>(null);
  const gained = useRef<RevealHandle>(null);
  const icon = useRef<HTMLImageElement>(null);
  const xp = useRef<XpPanelHandle>(null);
  const levelUp = useRef<LevelUpCardHandle>(null);
  const tick = useRef<SentTickHandle>(null);
  const label = useRef<RevealHandle>(null);
  const name = useRef<RevealHandle>(null);
  const share = useRef<RevealHandle>(null);
  const okay = useRef<RevealHandle>(null);
  const last = useRef<Showable>(null);

  const showGain = async (scene: Choreography, amount: number) => {
    service(AudioService).playSoundAfter(50, 'audio/ftue_bubble_pops.mp3');
    await scene.step(Promise.all([gained.current?.show(), xp.current?.show()]));
    // Not earlier, since some parts aren't rendered yet.
    scene.hurryOnTap();
    await scene.wait(50);
    await scene.motion(xp.current?.award(icon, amount));
    await scene.wait(500);
    void xp.current?.hide();
    void gained.current?.hide();
  };

  const showLevelUp = async (scene: Choreography) => {
    if (!levelUp.current) return;
    scene.hurryOnTap();
    void content.current?.hide();
    await scene.step(levelUp.current.play(scene));
    await scene.step(content.current?.show());
  };

  const celebrate = async (scene: Choreography) => {
    await scene.step(content.current?.show());
    await scene.wait(300);
    await scene.step(partsRendered());
    if (progress && progress.gained > 0) await showGain(scene, progress.gained);
    if (!recipientFirst) await showLevelUp(scene);
    await scene.motion(tick.current?.play());
    await scene.motion(label.current?.show());
    await scene.motion(name.current?.show());
    if (recipientFirst) await showLevelUp(scene);
    await scene.motion(share.current?.show());
  };

  useChoreography(async (scene) => {
    try {
      await celebrate(scene);
    } finally {
      // Must show even if the animation above has failed, since the player leaves from here.
      void content.current?.show();
      await scene.step(okay.current?.show());
    }
    await scene.wait(500);
    await scene.step(last.current?.show());
  });

  return (
    <ResultStage label="Drawing sent">
      <Reveal ref={content} motion={motions.fade} className={stageContent}>
        <StageRays top="calc(-4 * var(--hu))" />
        {progress && progress.gained > 0 && (
          <div className={styles.xp}>
            <DelayedRender by={100}>
              <XpPanel ref={xp} level={progress.level} xp={progress.xp} />
            </DelayedRender>
          </div>
        )}
        <div className={styles.column} role="status">
          <div className={styles.tick}>
            <DelayedRender by={300}>
              <SentTick ref={tick} />
            </DelayedRender>
          </div>
          <Reveal ref={label} motion={fromLeft} className={styles.label}>
            {text}
          </Reveal>
          <Reveal ref={name} motion={fromRight} className={styles.name}>
            <LongText>{recipient}</LongText>
          </Reveal>
          <DelayedRender by={400}>
            <Reveal ref={share} motion={motions.fade} className={styles.ways}>
              <SpotlightAddButton drawing={drawing} isNarrow />
              <ShareItButton drawingId={drawing.id} image={image} />
            </Reveal>
          </DelayedRender>
          <DelayedRender by={500}>
            <AnimatedOkayButton ref={okay} onTap={onOkay} />
          </DelayedRender>
        </div>
        <DelayedRender by={600}>
          {below?.(last) ?? (
            <Reveal ref={last as Ref<RevealHandle>} motion={motions.rise} className={styles.cheer}>
              <img src={picture('pencilo')} alt="" />
            </Reveal>
          )}
        </DelayedRender>
      </Reveal>
      {progress && progress.gained > 0 && (
        <DelayedRender by={200}>
          <Reveal ref={gained} className={styles.gained}>
            {progress.gained}
            <img ref={icon} src={picture('xp_reward_icn')} alt="experience" />
          </Reveal>
        </DelayedRender>
      )}
      {progress?.reward && (
        <DelayedRender by={600}>
          <LevelUpCard ref={levelUp} result={progress} />
        </DelayedRender>
      )}
    </ResultStage>
  );
}
