import { Capacitor } from '@capacitor/core';
import { type ReactNode, useId } from 'react';
import { openUrl } from '../device/openUrl';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { composeSupportMail } from '../services/account/composeSupportMail';
import { logOut } from '../services/account/logOut';
import { settings } from '../settings';
import { useBloc } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { Switch } from '../ui/buttons/Switch';
import { Chevron } from '../ui/decorations/Chevron';
import { showWebPage } from '../ui/frame/InAppWebPage';
import { PageHeader } from '../ui/frame/PageHeader';
import { useHolder } from '../ui/navigation/pageHooks';
import { AppPopup } from '../ui/overlays/AppPopup';
import { DataRequestPopup } from '../ui/overlays/DataRequestPopup';
import { showPopup } from '../ui/overlays/showPopup';
import { type PictureName, picture, type SmallPicture, smallPicture } from '../ui/pictures/picture';
import { SettingsBloc } from './SettingsBloc';
import styles from './SettingsPage.module.css';

const siteAddress = (page: string) => `${settings.siteHost}/${page}.html`;
const openSitePage = (page: string, title: string) =>
  showWebPage(siteAddress(page), title, composeSupportMail);
const openPrivacyPolicy = () => openSitePage('privacy-policy', 'Privacy Policy');

const notes = ['gold near', 'sky near', 'gold far', 'sky far'] as const;

export default function SettingsPage() {
  const bloc = useHolder(() => new SettingsBloc());
  const { isSoundOn, isGuest } = useBloc(bloc);
  const soundId = useId();

  const askForData = () =>
    showPopup(
      <DataRequestPopup
        title={<h2 className={styles.dataTitle}>Personal Data Request</h2>}
        detail={<DataRequestDetail />}
        onRequest={() => bloc.add({ type: 'PersonalDataRequested' })}
      />,
    );
  const askForDeletion = () =>
    confirm(
      'Are you sure you want to delete your account? All your progress & hard work will be lost forever!',
      'Delete',
      true,
      () => bloc.add({ type: 'AccountDeletionRequested' }),
    );
  const askForLogOut = () =>
    confirm(
      isGuest
        ? "You play as a guest. If you logout, your games can't be opened again"
        : 'If you logout, you have to login again to play your games',
      'Log Out',
      isGuest,
      logOut,
    );

  return (
    <div className={styles.page} style={{ backgroundImage: `url("${picture('light_page_bg')}")` }}>
      <div className={styles.sky} style={{ backgroundImage: `url("${picture('profile_bg')}")` }} />
      <PageHeader title="SETTINGS" />
      <div className={styles.listener} data-silent={!isSoundOn || undefined} aria-hidden>
        {notes.map((note) => (
          <img
            key={note}
            className={styles.note}
            src={picture(note.startsWith('gold') ? 'notes_gold' : 'notes_sky')}
            alt=""
          />
        ))}
        <img className={styles.pencilo} src={picture('pencilo_listens')} alt="" />
      </div>
      <div className={styles.body}>
        <div className={styles.card}>
          <img
            className={styles.hands}
            src={picture('pencilo_hands')}
            alt=""
            data-silent={!isSoundOn || undefined}
          />
          <label className={styles.row} htmlFor={soundId}>
            <img src={smallPicture('settings/sound')} alt="" />
            Sound
            <Switch
              id={soundId}
              isOn={isSoundOn}
              onChange={(isOn) => bloc.add({ type: 'SoundToggled', isOn })}
            />
          </label>
          <Row icon="settings/terms" onTap={() => openSitePage('terms-of-service', 'Terms of Service')}>
            Terms of Service
          </Row>
          <Row icon="settings/privacy" onTap={openPrivacyPolicy}>
            Privacy Policy
          </Row>
          <Row icon="settings/contact" onTap={composeSupportMail}>
            Contact Us
          </Row>
          <Row icon="settings/data" onTap={askForData}>
            Personal Data Request
          </Row>
          <Row icon="settings/help" onTap={() => openSitePage('guidelines', 'FAQs & Guidelines')}>
            FAQs & Guidelines
          </Row>
        </div>
        <SocialLinks />
        <DepthButton
          className={styles.leave}
          label="Log Out"
          color="secondary"
          width="80%"
          onTap={askForLogOut}
        />
        <SoundButton className={styles.delete} onTap={askForDeletion}>
          Delete My Account
        </SoundButton>
        <div className={styles.town} style={{ backgroundImage: `url("${picture('town_day')}")` }} />
      </div>
    </div>
  );
}

interface RowProps {
  readonly icon: SmallPicture;
  readonly onTap: () => unknown;
  readonly children: ReactNode;
}

function Row({ icon, onTap, children }: RowProps) {
  return (
    <SoundButton className={styles.row} onTap={onTap}>
      <img src={smallPicture(icon)} alt="" />
      {children}
      <Chevron />
    </SoundButton>
  );
}

function DataRequestDetail() {
  // Browsers inside other apps may open no second window.
  const openPolicy = async () => {
    if (!(await openUrl(siteAddress('privacy-policy')))) await openPrivacyPolicy();
  };
  return (
    <div className={styles.data}>
      <p>
        You have the option to request to download or delete the data Korvanta stores regarding your account.
        <br />
        To initiate a personal data request, click the Request button below
      </p>
      <button type="button" onClick={() => void openPolicy()}>
        Privacy Policy
      </button>
      <small>Player Id : {service(OwnPlayer).playerId}</small>
    </div>
  );
}

/** The blue button is always the safe choice. */
function confirm(message: string, label: string, isHarmful: boolean, onConfirm: () => void): void {
  showPopup(
    <AppPopup
      title="Are you sure?"
      message={message}
      image="popup_sad"
      buttonLabel={label}
      onButton={onConfirm}
      isInstant
      isHarmful={isHarmful}
      secondaryLabel="No Thanks"
    />,
  );
}

const networks: readonly { name: string; icon: PictureName; links: { app: string; page: string } }[] = [
  { name: 'Instagram', icon: 'instagram_icn', links: settings.social.instagram },
  { name: 'Community chat', icon: 'discord_icn', links: settings.social.community },
  { name: 'Facebook', icon: 'facebook_icn', links: settings.social.facebook },
  { name: 'Twitter', icon: 'twitter_icn', links: settings.social.twitter },
];

/** Links to the social networks for which this deployment has an address. */
function SocialLinks() {
  const known = networks.filter(({ links }) => links.page !== '');
  if (known.length === 0) return null;
  return (
    <>
      <h2 className={styles.heading}>CONNECT WITH US</h2>
      <div className={`${styles.card} ${styles.networks}`}>
        {known.map(({ name, icon, links }) => (
          <SoundButton key={name} label={name} onTap={() => openExternalLink(links.app, links.page)}>
            <img src={picture(icon)} alt="" />
          </SoundButton>
        ))}
      </div>
    </>
  );
}

/** Opens the network's app, or its web page if the app isn't installed. */
async function openExternalLink(app: string, page: string): Promise<void> {
  if (app !== '' && Capacitor.isNativePlatform() && (await openUrl(app, true))) return;
  await openUrl(page);
}
