import { useMemo, useRef, useState } from 'react';
import { isQuest, rankPlayers, tierOfRank } from '../../data/groups/goalRules';
import { contentsOf } from '../../data/groups/groupRewards';
import { isGroupMember } from '../../data/groups/membershipRules';
import type { Group } from '../../records/groups/Group';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { ResultStage, StageFigure } from '../../ui/celebration/ResultStage';
import type { Choreography } from '../../ui/motion/Choreography';
import { startConfetti } from '../../ui/motion/confetti';
import { type Motion, motions } from '../../ui/motion/motions';
import { offsetBetween } from '../../ui/motion/offsetBetween';
import { Reveal, type RevealHandle } from '../../ui/motion/Reveal';
import { useChoreography } from '../../ui/motion/useChoreography';
import { useClose } from '../../ui/overlays/useClose';
import { type FramePlayer, FrameSequence } from '../../ui/pictures/FrameSequence';
import { boxFilmOf } from '../../ui/pictures/mysteryBox';
import { picture } from '../../ui/pictures/picture';
import styles from './GoalReveal.module.css';
import { RewardTile, tilesOf } from './RewardTile';
import type { CollectedReward } from './useCollect';
import { WonCanvas } from './WonCanvas';

/** Returns the reward for the whole group and for the player, and what comes next. */
function useContents({ goal, reward }: CollectedReward, group: Group) {
  const { playerId } = service(OwnPlayer);
  return useMemo(() => {
    const own = contentsOf(reward);
    const isMember = isGroupMember(group, playerId);
    if (isQuest(goal)) {
      const shares = Object.keys(goal.result?.rewardedPlayers ?? {}).length;
      return {
        own,
        all: contentsOf(reward, shares),
        tier: goal.questTier,
        canvas: goal.result?.canvasReward,
        next: isMember && goal.result?.nextQuestId ? "Next quest is ready, let's play!" : '',
      };
    }
    const rank = rankPlayers(goal).find((player) => player.playerId === playerId)?.rank;
    const next = isMember && goal.result?.newRaceId ? "Next Race is ready, let's play!" : '';
    return { own, tier: tierOfRank(rank), next };
  }, [goal, reward, group, playerId]);
}

const openTime = 200;
const lookTime = 3000;
const partyTime = 1500;

const up: Motion = {
  frames: [
    { translate: '0 100%', opacity: 0 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: 300,
  easing: 'ease-out',
};
/** Milliseconds until the falling box hits the ground, from which it bounces once. */
const fallTime = 300;
const fall: Motion = {
  frames: [
    { translate: '0 calc(-60 * var(--stage-height) / 100)', opacity: 0, easing: 'ease-in' },
    { translate: '0 0', opacity: 1, offset: 0.75 },
    { translate: '0 -15px', opacity: 1, offset: 0.88 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: fallTime / 0.75,
};
const squash: Motion = {
  frames: [{ scale: '1' }, { scale: '1 0.6', offset: 0.5 }, { scale: '1' }],
  duration: 400,
  easing: 'ease-in-out',
};
const turnAway: Motion = { frames: [{ rotate: 'y 0deg' }, { rotate: 'y 90deg' }], duration: 150 };
const turnBack: Motion = { frames: [{ rotate: 'y 90deg' }, { rotate: 'y 0deg' }], duration: 150 };

interface GoalRevealProps extends CollectedReward {
  readonly group: Group;
}

/**
 * Shows a collected reward coming out of its box: for quests first the whole group's reward, then the player's share.
 */
export function GoalReveal({ group, ...collected }: GoalRevealProps) {
  const { own, all, tier, canvas, next } = useContents(collected, group);
  const title = useRef<RevealHandle>(null);
  const base = useRef<HTMLImageElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const film = useRef<FramePlayer>(null);
  const stand = useRef<RevealHandle>(null);
  const light = useRef<RevealHandle>(null);
  const heading = useRef<RevealHandle>(null);
  const block = useRef<HTMLElement>(null);
  const wayOn = useRef<RevealHandle>(null);
  const tiles = useRef<(HTMLDivElement | null)[]>([]);
  /** Number of tiles that already show the player's own share. */
  const [turned, setTurned] = useState(0);
  const [isOver, setOver] = useState(false);
  const kinds = tilesOf(own);

  /** Moves each tile from the box to its place. */
  const deal = (scene: Choreography) =>
    scene.stagger(tiles.current, 200, async (tile, at) => {
      if (at === Math.min(1, kinds.length - 1)) void heading.current?.show();
      const { x, y } = offsetBetween(box.current, tile) ?? { x: 0, y: 0 };
      await scene.play(tile, {
        frames: [
          { translate: `${x}px ${y}px`, scale: '0.3', opacity: 0 },
          { opacity: 1, offset: 0.2 },
          { translate: '0 0', scale: '1.2', opacity: 1, offset: 0.7 },
          { translate: '0 0', scale: '1', opacity: 1 },
        ],
        duration: 300,
      });
    });
  const share = async (scene: Choreography) => {
    await scene.step(heading.current?.hide());
    setTurned(0.5);
    void heading.current?.show();
    scene.sound('audio/celebration_streak_count.mp3');
    await scene.stagger(tiles.current, 200, async (tile, at) => {
      await scene.play(tile, turnAway);
      setTurned(at + 1);
      await scene.play(tile, turnBack);
    });
  };

  useChoreography(async (scene) => {
    await scene.step(title.current?.show());
    void stand.current?.show();
    await scene.play(base, up);
    scene.sound('audio/whoosh.mp3');
    void scene.play(box, fall);
    await scene.wait(fallTime);
    scene.sound('audio/chest_down.mp3', -1);
    await scene.wait(500);
    scene.sound('audio/gift_open.mp3');
    await scene.play(box, squash);
    await scene.step(film.current?.play());
    await deal(scene);
    scene.own(startConfetti(partyTime));
    await scene.wait(lookTime);
    if (all && kinds.length > 0) await share(scene);
    await scene.wait(all ? 500 : 0);
    void light.current?.show();
    await scene.step(stand.current?.hide());
    void scene.play(block, {
      frames: [{ translate: '0 0' }, { translate: '0 calc(60 * var(--u))' }],
      duration: 300,
    });
    await scene.wait(150);
    scene.sound('audio/ftue_bubble_pops.mp3');
    await scene.step(wayOn.current?.show());
  });

  const leave = useClose();
  return (
    <ResultStage label="Your reward" className={styles.stage}>
      <Reveal ref={title} className={styles.title}>
        <img
          src={picture(
            isQuest(collected.goal) ? 'quest/group_quest_title' : 'groups/group_leaderboard_title',
          )}
          alt=""
        />
      </Reveal>
      {isOver && canvas ? (
        <WonCanvas {...canvas} onEnd={leave} />
      ) : (
        <>
          <Reveal ref={stand} motion={motions.fade} className={styles.stand}>
            <div className={styles.rays} />
            <img ref={base} className={styles.base} src={picture('quest/reward_overlay_base')} alt="" />
            <div ref={box} className={styles.box}>
              <FrameSequence ref={film} name={boxFilmOf(tier)} duration={openTime} className={styles.film} />
            </div>
          </Reveal>
          <Reveal ref={light} motion={motions.fade} className={styles.light}>
            {null}
          </Reveal>
          <section ref={block} className={styles.reward}>
            <Reveal ref={heading} className={styles.heading}>
              {all && turned === 0 ? 'Group Reward' : 'Your Reward'}
            </Reveal>
            <div className={styles.tiles}>
              {kinds.map((kind, at) => (
                <RewardTile
                  key={kind}
                  ref={(tile) => {
                    tiles.current[at] = tile;
                  }}
                  kind={kind}
                  reward={all && turned <= at ? all : own}
                />
              ))}
            </div>
          </section>
          <Reveal ref={wayOn} className={styles.wayOn}>
            <p>{next}</p>
            <DepthButton
              label="OKAY"
              width={262}
              height={47}
              fontSize={22}
              onTap={() => (canvas ? setOver(true) : leave())}
            />
          </Reveal>
          <StageFigure name="pencilo" />
        </>
      )}
    </ResultStage>
  );
}
