import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { delayed } from '../../state/waits';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { CoinPill } from '../../ui/coins/CoinPill';
import { useInventory } from '../../ui/coins/useInventory';
import { SpinningLight } from '../../ui/decorations/SpinningLight';
import type { Motion } from '../../ui/motion/motions';
import { play } from '../../ui/motion/play';
import { prefersReducedMotion } from '../../ui/motion/prefersReducedMotion';
import { picture } from '../../ui/pictures/picture';
import { playSound } from '../../ui/playSound';
import { freeCoins } from './freeCoins';
import styles from './WonCoins.module.css';

/** Milliseconds until the page closes by itself. */
const rewardTime = 4000;
/** Milliseconds until the falling pile hits the ground. */
const pileDrop = 415;
const takeOff = 500;
const flying = 8;
const nextCoin = 60;

const swell: Motion = {
  frames: [{ scale: '1' }, { scale: '1.14', offset: 0.4 }, { scale: '1' }],
  duration: 200,
};

/**
 * Shows Pencilo awake, and the won coins flying into the balance. The balance shows the old sum until the first coin
 * lands.
 */
export function WonCoins({ onClose }: { onClose: () => void }) {
  const page = useRef<HTMLDivElement>(null);
  const pile = useRef<HTMLImageElement>(null);
  const pill = useRef<HTMLSpanElement>(null);
  const coin = useRef<HTMLImageElement>(null);
  const [before] = useState(useInventory().coins);
  const [landed, setLanded] = useState(() => (prefersReducedMotion() ? flying : 0));
  const [arc, setArc] = useState('');
  const close = useEffectEvent(onClose);

  useEffect(() => delayed(pileDrop, () => playSound('audio/chest_down.mp3')), []);
  useEffect(
    () =>
      delayed(takeOff, () => {
        if (!prefersReducedMotion()) setArc(arcBetween(page.current!, pile.current!, coin.current!));
      }),
    [],
  );
  useEffect(() => delayed(rewardTime, () => close()), []);
  const land = () => {
    setLanded((count) => count + 1);
    playSound('audio/coin_hit.mp3', -1);
    void play(pill, swell);
  };
  const balance = before + Math.round((landed * freeCoins) / flying);
  return (
    <div ref={page} className={styles.page}>
      <div className={styles.town} style={{ backgroundImage: `url("${picture('groups/group_town')}")` }} />
      <div className={styles.light}>
        <SpinningLight />
      </div>
      <div className={styles.confetti} style={{ backgroundImage: `url("${picture('confetti')}")` }} />
      <div className={styles.balance} data-grows={landed > 0 || undefined}>
        <CoinPill ref={pill} coin={coin} amount={balance}>
          {balance}
        </CoinPill>
      </div>
      <div className={styles.scene}>
        <img className={styles.moon} src={picture('moon')} alt="" />
        <img className={styles.pencilo} src={picture('pencilo')} alt="" />
        <img ref={pile} className={styles.pile} src={picture('coin_stack_small')} alt="" />
        <strong>+{freeCoins}</strong>
        <h1>Good morning! {freeCoins} free coins</h1>
        <DepthButton label="OKAY" width={250} height={47} fontSize={23} onTap={onClose} />
      </div>
      {arc && (
        <>
          <svg className={styles.arc} aria-hidden="true">
            <path d={arc} />
          </svg>
          {Array.from({ length: flying }, (_, index) => (
            <img
              // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike
              key={index}
              className={styles.coin}
              src={picture('coin_icn')}
              alt=""
              style={{ offsetPath: `path("${arc}")`, animationDelay: `${index * nextCoin}ms` }}
              onAnimationEnd={land}
            />
          ))}
        </>
      )}
    </div>
  );
}

/** Returns the path of the coins in pixels of the page: up to the right, then into the balance from below. */
function arcBetween(page: Element, pile: HTMLElement, balance: Element): string {
  const scene = pile.offsetParent as HTMLElement;
  // Final position of the pile, which is still falling.
  const x = scene.offsetLeft + pile.offsetLeft + pile.offsetWidth / 2;
  const y = scene.offsetTop + pile.offsetTop + pile.offsetHeight / 2;
  const [frame, coin] = [page.getBoundingClientRect(), balance.getBoundingClientRect()];
  const endX = coin.x + coin.width / 2 - frame.x;
  const endY = coin.y + coin.height / 2 - frame.y;
  const height = y - endY;
  return `M${x} ${y}C${x + height * 0.2} ${y - height * 0.3} ${endX + height * 0.12} ${endY + height * 0.6} ${endX} ${endY}`;
}
