import { type ReactNode, useState } from 'react';
import { soundNames } from '../../records/soundNames';
import { AudioService } from '../../registry/contracts/AudioService';
import { service } from '../../registry/services';
import { DepthButton } from '../buttons/DepthButton';
import { HeaderBackButton } from '../buttons/HeaderBackButton';
import { IconLabelButton } from '../buttons/IconLabelButton';
import { PopupCloseButton } from '../buttons/PopupCloseButton';
import { SoundButton } from '../buttons/SoundButton';
import { AppText } from '../frame/AppText';
import { CenteredRow } from '../frame/CenteredRow';
import { ScreenBackground } from '../frame/ScreenBackground';
import { GettingReadyLabel } from '../loading/GettingReadyLabel';
import { LoadingSpinner } from '../loading/LoadingSpinner';
import { showWaiting } from '../loading/showWaiting';
import { AppPopup } from '../overlays/AppPopup';
import { ConfirmPopup } from '../overlays/ConfirmPopup';
import { DataRequestPopup } from '../overlays/DataRequestPopup';
import { NoticePopup } from '../overlays/NoticePopup';
import { showAppDialog } from '../overlays/showAppDialog';
import { showPopup } from '../overlays/showPopup';
import { showToast } from '../overlays/toasts';
import { picture } from '../pictures/picture';
import styles from './KitLab.module.css';
import { MotionSection } from './MotionSection';

const big = (name: Parameters<typeof picture>[0], size = 110) => (
  <img src={picture(name)} alt="" style={{ width: `calc(${size} * var(--u))` }} />
);

const popups: Record<string, () => unknown> = {
  'One button': () =>
    showPopup(
      <AppPopup
        buttonLabel="Update"
        title="New Update"
        message="A new version of the game is waiting for you"
        image="popup_gameupdate_icn"
      />,
    ),
  'Two buttons': () =>
    showPopup(
      <AppPopup
        buttonLabel="Remove"
        secondaryLabel="Cancel"
        title="Remove Player?"
        message="Maya leaves the group and can join again when she is invited"
        image="popup_remove_player"
      />,
    ),
  Notice: () =>
    showPopup((popup) => (
      <NoticePopup
        topView={big('popup_trash', 90)}
        text="This drawing is gone"
        buttonLabel="OKAY"
        buttonWidth={200}
        showCloseButton
        onClose={popup.close}
      />
    )),
  Question: () =>
    showPopup(
      <ConfirmPopup
        title="Are you sure?"
        message="You will lose your drawing if you quit now"
        confirmLabel="Play On"
        cancelLabel="Quit"
        picture={big('sad_pencil', 120)}
      />,
    ),
  'Own data': () =>
    showPopup(
      <DataRequestPopup
        onRequest={() => showToast('Requested', { isDone: true })}
        title={
          <AppText size={23} weight={700} color="var(--sky)" align="center">
            Personal Data Request
          </AppText>
        }
        detail={<AppText color="var(--ink)">Player id: x7Gh20aQ</AppText>}
      />,
    ),
  Sheet: async () => {
    const answer = await showAppDialog<string>((sheet) => (
      <div className={styles.sheet}>
        <AppText size={22} weight={900} color="#1b1a3a" align="center">
          NEW GAME
        </AppText>
        <PopupCloseButton />
        <DepthButton label="Choose" onTap={() => sheet.close('chosen')} />
      </div>
    ));
    showToast(`Sheet closed: ${answer ?? 'dismissed'}`);
  },
  Waiting: () => void setTimeout(showWaiting('Please wait...'), 2500),
  Toasts: () => {
    showToast('Drawing saved', { isDone: true });
    showToast('No connection. Your drawing is kept and will be sent later.', {
      background: '#0c59c6',
      textColor: '#fff',
    });
  },
};

/** Shows all pieces of the interface kit on one page. */
export default function KitLab() {
  const [taps, setTaps] = useState(0);
  const count = () => setTaps((taps) => taps + 1);
  return (
    <ScreenBackground className={styles.page}>
      <header className={styles.header}>
        <HeaderBackButton onTap={count} />
        <AppText size={21} weight={800}>
          Interface kit
        </AppText>
        <AppText>Taps: {taps}</AppText>
      </header>
      <Section title="Buttons">
        <CenteredRow gap={8}>
          <DepthButton label="Quit" color="secondary" width={110} onTap={count} />
          <DepthButton label="Play On" width={110} onTap={count} />
          <DepthButton label="SHARE" color="share" width={110} onTap={count} />
        </CenteredRow>
        <CenteredRow gap={8}>
          <DepthButton label="SEND" width={262} height={50} fontSize={22} disabled onTap={count} />
        </CenteredRow>
        <CenteredRow gap={10}>
          <IconLabelButton
            label="INVITE"
            icon="invite_icn"
            color={{ face: '#e2a439', edge: '#b3750b' }}
            onTap={count}
          />
          <IconLabelButton label="RANDOM" icon="random_icn" color="primary" onTap={count} />
        </CenteredRow>
      </Section>
      <Section title="Popups">
        <div className={styles.grid}>
          {Object.entries(popups).map(([name, open]) => (
            <DepthButton key={name} label={name} width="100%" fontSize={15} height={36} onTap={open} />
          ))}
        </div>
      </Section>
      <Section title="Waiting">
        <CenteredRow gap={30}>
          <LoadingSpinner />
          <LoadingSpinner size={40} caption="Loading..." />
          <GettingReadyLabel />
        </CenteredRow>
      </Section>
      <Section title="Motion">
        <MotionSection />
      </Section>
      <Section title="Sounds">
        <div className={styles.grid}>
          {soundNames.map((name) => (
            <SoundButton key={name} sound="" onTap={() => service(AudioService).playSound(name, -1)}>
              <AppText size={12} maxLines={1}>
                {name.slice('audio/'.length, -'.mp3'.length)}
              </AppText>
            </SoundButton>
          ))}
        </div>
      </Section>
    </ScreenBackground>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.section}>
      <AppText size={16} weight={800} color="var(--word)">
        {title}
      </AppText>
      {children}
    </section>
  );
}
