import { useEffect, useRef, useState } from 'react';
import type { Group } from '../../records/groups/Group';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';
import { delayed } from '../../state/waits';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { GroupBackground } from '../../ui/frame/ScreenBackground';
import { startConfetti } from '../../ui/motion/confetti';
import { smoothScroll } from '../../ui/motion/prefersReducedMotion';
import { showPopup } from '../../ui/overlays/showPopup';
import { useClose } from '../../ui/overlays/useClose';
import { picture } from '../../ui/pictures/picture';
import { playSound } from '../../ui/playSound';
import { GroupCard } from './GroupCard';
import styles from './GroupUnlockPopup.module.css';
import { joinAndOpen } from './joinGroup';
import list from './list.module.css';

const slides = [
  {
    picture: 'groups/3.0x/group_unlock_img_1',
    title: 'GANG UP TO SCRAWLIX',
    text: 'Draw & Guess with old & new friends \nin a group!',
  },
  {
    picture: 'groups/3.0x/group_unlock_img_2',
    title: 'CHALLENGE YOUR FRIENDS',
    text: 'Compete for the top position & earn \namazing rewards!',
  },
  {
    picture: 'groups/3.0x/group_unlock_img_3',
    title: 'ACHIEVE GOALS TOGETHER',
    text: 'Team up to earn points with your group & \nreap rewards!',
  },
] as const;
const slideTime = 4000;
const partyTime = 1000;

/** Introduces groups and offers some that the player can join. */
export function showGroupUnlockPopup(groups: readonly Group[]): void {
  log('show', groups.length);
  const popup = showPopup<'joined'>(<GroupUnlockPopup groups={groups} />);
  // Also when it is closed by the phone's Back.
  void popup.closed.then((outcome) => outcome ?? log('cancel', groups.length));
}

function GroupUnlockPopup({ groups }: { groups: readonly Group[] }) {
  const close = useClose();
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    playSound('audio/big_celebration.mp3');
    return startConfetti(partyTime, 'corners', heading.current?.parentElement);
  }, []);
  const join = async (group: Group) => {
    log('click', groups.length);
    if (await joinAndOpen(group, 'Joining Group..')) close('joined');
  };
  return (
    <GroupBackground className={styles.popup}>
      <img className={styles.confetti} src={picture('confetti')} alt="" />
      <SoundButton className={styles.close} label="Close" onTap={() => close()}>
        <img src={picture('btn_popup_close')} alt="" />
      </SoundButton>
      <h1 ref={heading} className={styles.ribbon}>
        <img src={picture('groups/3.0x/intro_ribbon')} alt="" />
        <img src={picture('groups/3.0x/groups_logo')} alt="GROUPS" />
      </h1>
      <Slides />
      <section className={styles.groups}>
        <h2 className={list.section}>DISCOVER GROUPS</h2>
        {groups.map((group) => (
          <GroupCard key={group.id} group={group} onJoin={join} />
        ))}
      </section>
    </GroupBackground>
  );
}

/** Scroll by themselves until the player touches them. */
function Slides() {
  const strip = useRef<HTMLDivElement>(null);
  const [shown, setShown] = useState(0);
  const [isHeld, setHeld] = useState(false);
  useEffect(() => {
    if (isHeld) return;
    return delayed(slideTime, () => {
      const next = (shown + 1) % slides.length;
      strip.current?.scrollTo({ left: next * strip.current.clientWidth, behavior: smoothScroll() });
    });
  }, [shown, isHeld]);
  return (
    <>
      <section
        ref={strip}
        className={styles.slides}
        aria-label="What groups are for"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys turn the slides
        tabIndex={0}
        onFocus={() => setHeld(true)}
        onPointerDown={() => setHeld(true)}
        onScroll={({ currentTarget: { scrollLeft, clientWidth } }) =>
          setShown(Math.round(scrollLeft / clientWidth))
        }
      >
        {slides.map((slide) => (
          <article key={slide.title}>
            <img className={styles.scene} src={picture(slide.picture)} alt="" />
            <h2>{slide.title}</h2>
            <p>{slide.text}</p>
          </article>
        ))}
      </section>
      <div className={styles.dots} aria-hidden>
        {slides.map(({ title }, index) => (
          <i key={title} data-on={index === shown || undefined} />
        ))}
      </div>
    </>
  );
}

function log(step: 'show' | 'click' | 'cancel', count: number): void {
  service(AppAnalytics).logEvent(TrackingEvent.groupUnlockPopup, { step, group_count: count });
}
