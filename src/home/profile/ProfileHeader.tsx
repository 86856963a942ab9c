import { askForName } from '../../profile/EditNameDialog';
import { choosePhoto, usePngAddress } from '../../profile/PhotoPicker';
import { PlayerAvatar } from '../../profile/PlayerAvatar';
import { usePhotoAddress } from '../../profile/PlayerPhoto';
import { PlayerTitleBadge } from '../../profile/PlayerTitleBadge';
import type { ProfileBloc } from '../../profile/ProfileBloc';
import { RoundedImage } from '../../profile/SpecialAvatars';
import { useOwnPlayer } from '../../profile/usePlayer';
import { useSpotlight } from '../../profile/useSpotlight';
import { playerDisplayName } from '../../records/PlayerRecord';
import { noStats } from '../../records/StatsData';
import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { GamesService } from '../../registry/contracts/GamesService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { showAddToSpotlight } from '../../spotlight/showAddToSpotlight';
import { shortMonthName } from '../../state/calendar';
import { useBloc, useStream } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { hideCoachOverlay } from '../../ui/coachOverlay';
import { FitText } from '../../ui/frame/FitText';
import { LongText } from '../../ui/frame/LongText';
import { HomeLevelBadge } from '../../ui/levels/HomeLevelBadge';
import { appNavigator } from '../../ui/navigation/Navigator';
import { showToast, violetToast } from '../../ui/overlays/toasts';
import { picture } from '../../ui/pictures/picture';
import { groupDigits, pluralize } from '../../ui/text';
import styles from './ProfileHeader.module.css';

/** Returns a text such as "Mar 5, 2024". */
const joinDate = (time: Date) => `${shortMonthName(time)} ${time.getDate()}, ${time.getFullYear()}`;

/** The player's card: level, title, photo, name, Spotlight and statistics. */
export function ProfileHeader({ bloc }: { readonly bloc: ProfileBloc }) {
  const player = useOwnPlayer();
  const { user } = player;
  const stats = user.stats ?? noStats;
  const name = playerDisplayName(player);
  const changeName = async () => {
    const chosen = await askForName(name);
    if (chosen) bloc.add({ type: 'ProfileNameChanged', name: chosen });
  };
  return (
    <section className={styles.card}>
      <div className={styles.top}>
        <SoundButton onTap={() => void appNavigator.push('/levelProgress', [])}>
          <HomeLevelBadge size={36} />
        </SoundButton>
        <PlayerTitleBadge
          badge={user.badge}
          title={user.title}
          color="#000"
          height={19}
          badgeScale={1.6}
          textSize={14}
          badgeOnRight
        />
      </div>
      <OwnPhoto bloc={bloc} />
      <SoundButton label={`${name}, change the name`} className={styles.name} onTap={changeName}>
        <LongText>{name}</LongText>
        <img src={picture('edit_profile_icn')} alt="" />
      </SoundButton>
      <p className={styles.joined}>Joined on {joinDate(user.createdAt.toDate())}</p>
      <SpotlightStrip bloc={bloc} drawings={stats.drawings} />
      <dl className={styles.counts}>
        <Count label="Drawings" value={stats.drawings} color="#4fb6ff" />
        <Count label="Guessing" value={stats.guessing} color="#ffa51f" />
        <Count
          label="Total Games"
          value={stats.games || service(GamesService).loadedGames().length}
          color="#ff6bd0"
        />
      </dl>
    </section>
  );
}

const Count = ({ label, value, color }: { label: string; value: number; color: string }) => (
  <div>
    <dt>
      <FitText>{label}</FitText>
    </dt>
    <dd style={{ color }}>
      <FitText>{value ? groupDigits(value) : '- -'}</FitText>
    </dd>
  </div>
);

const side = 86;

/**
 * A tap opens the player's own Spotlight; the camera button changes the photo. A photo from Facebook can't be
 * changed.
 */
function OwnPhoto({ bloc }: { readonly bloc: ProfileBloc }) {
  const { playerId } = service(OwnPlayer);
  const session = service(AuthSessionService);
  const isLinkedToFacebook = useStream(session.facebookLinks, session.isLinkedToFacebook);
  const chosen = usePngAddress(useBloc(bloc, ({ photo }) => photo));
  const hasPhoto = usePhotoAddress(playerId) !== '' || chosen !== undefined;
  const changePhoto = async () => {
    const photo = await choosePhoto();
    if (photo) bloc.add({ type: 'ProfilePhotoPicked', photo });
  };
  return (
    <div className={styles.photo}>
      <PlayerAvatar playerId={playerId} size={side} cardDisabled>
        {chosen && !isLinkedToFacebook && <RoundedImage size={side - 6} address={chosen} />}
      </PlayerAvatar>
      {isLinkedToFacebook ? (
        <img className={styles.network} src={picture('profile_fb_icn')} alt="Facebook" />
      ) : (
        <SoundButton label="Change the photo" className={styles.camera} onTap={changePhoto}>
          <img src={picture('camera_icn')} alt="" />
        </SoundButton>
      )}
      {!isLinkedToFacebook && !hasPhoto && (
        <SoundButton className={styles.add} onTap={changePhoto}>
          Add a Photo
        </SoundButton>
      )}
    </div>
  );
}

interface SpotlightStripProps {
  readonly bloc: ProfileBloc;
  /** Number of drawings that the player has made. */
  readonly drawings: number;
}

/** Shows how many drawings are in Spotlight, and lets the player add more. */
function SpotlightStrip({ bloc, drawings }: SpotlightStripProps) {
  const shown = useSpotlight(service(OwnPlayer).playerId).entries.length;
  const add = () => {
    hideCoachOverlay();
    if (drawings > shown) showAddToSpotlight(bloc);
    else showToast('No drawings available to add to Spotlight', violetToast);
  };
  return (
    <div data-spotlight-strip>
      <SoundButton className={styles.strip} onTap={add}>
        <img src={picture('groups/spotlight_add_but_icn')} alt="" />
        <span>
          Spotlight
          <small>
            {shown} {pluralize('drawing', shown)}
          </small>
        </span>
      </SoundButton>
    </div>
  );
}
