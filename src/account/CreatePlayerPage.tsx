import { useRef, useState } from 'react';
import { choosePhoto, usePngAddress } from '../profile/PhotoPicker';
import { faceOf } from '../profile/PlaceholderAvatar';
import { EditProfileStep, TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { AppLoadingService } from '../registry/contracts/AppLoadingService';
import { AuthSessionService } from '../registry/contracts/AuthSessionService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PlayerCreation } from '../registry/contracts/PlayerCreation';
import { service } from '../registry/services';
import { useBloc } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { WaitingOverlay } from '../ui/loading/WaitingOverlay';
import { useHolder } from '../ui/navigation/pageHooks';
import { picture } from '../ui/pictures/picture';
import { playerColor } from '../ui/playerColor';
import { CreatePlayerBloc, shortestName } from './CreatePlayerBloc';
import styles from './CreatePlayerPage.module.css';
import { nameFeedback } from './nameFeedback';

/** Begins far outside, where the edge of a wide screen hides it. */
const line =
  'M-200 170C-140 180-60 165-12 106 24 62 92 34 100 62 105 84 66 90 66 68 66 44 128 50 178 57 232 64 268 64 307 58';

/** The page on which a new player chooses a name and, if wanted, a photo. */
export default function CreatePlayerPage() {
  const bloc = useHolder(
    () =>
      new CreatePlayerBloc({
        ownPlayer: service(OwnPlayer),
        creation: service(PlayerCreation),
        session: service(AuthSessionService),
        analytics: service(AppAnalytics),
        onCreated: async () => {
          const loading = service(AppLoadingService);
          await loading.openOutcome(await loading.outcome());
        },
      }),
  );
  const state = useBloc(bloc);
  const { tone, text } = nameFeedback(state);
  const { name, check, status } = state;
  const isTaken = check?.status === 'playerExists' || check?.status === 'invalidSearchTerm';
  const field = useRef<HTMLInputElement>(null);
  const [hasFocus, setFocus] = useState(false);

  return (
    <ScreenBackground>
      <svg className={styles.trail} viewBox="0 0 390 110" fill="none" strokeLinecap="round" aria-hidden>
        <path stroke="#15123A" strokeOpacity=".38" strokeWidth="14" transform="translate(0 3)" d={line} />
        <path stroke="#fff" strokeWidth="14" d={line} />
        <path stroke="#34AAFF" strokeWidth="8" d={line} />
      </svg>
      <img className={styles.hero} src={picture('pencilo')} alt="" />
      <h1 className={styles.title}>Pick a username</h1>
      <form
        className={styles.form}
        onSubmit={(event) => {
          event.preventDefault();
          bloc.add({ type: 'CreateEvent' });
        }}
      >
        <PhotoButton photo={state.photo} onPhoto={(photo) => bloc.add({ type: 'PhotoPickedEvent', photo })} />
        <p className={styles.feedback} data-tone={tone} role="status">
          {text}
        </p>
        <label className={styles.field} data-tone={text ? tone : undefined}>
          <input
            ref={field}
            value={name}
            placeholder="Enter your username"
            aria-label="Username"
            autoCapitalize="none"
            autoComplete="off"
            autoCorrect="off"
            spellCheck={false}
            onChange={({ target }) => bloc.add({ type: 'UserNameEditedEvent', name: target.value })}
            onFocus={({ target }) => {
              setFocus(true);
              target.setSelectionRange(target.value.length, target.value.length);
            }}
            onBlur={() => setFocus(false)}
          />
          {check?.status === 'searching' ? (
            <LoadingSpinner size={18} />
          ) : (
            !hasFocus && <img src={picture('edit_icn')} alt="" />
          )}
        </label>
        <DepthButton
          className={styles.go}
          label="Continue"
          height={48}
          fontSize={24}
          disabled={name === '' || (name.length >= shortestName && isTaken)}
          onTap={() => bloc.add({ type: 'CreateEvent' })}
        />
      </form>
      {(status === 'creating' || status === 'success') && <WaitingOverlay />}
    </ScreenBackground>
  );
}

function PhotoButton({ photo, onPhoto }: { photo?: Uint8Array; onPhoto: (photo: Uint8Array) => void }) {
  const playerId = service(AuthSessionService).currentUser.uid;
  const address = usePngAddress(photo);
  const choose = async () => {
    service(AppAnalytics).logEvent(TrackingEvent.editProfile, { step: EditProfileStep.editPhotoStart }, true);
    const chosen = await choosePhoto();
    if (chosen) onPhoto(chosen);
  };
  return (
    <SoundButton className={styles.photo} onTap={choose}>
      <span style={{ background: playerColor(playerId) }}>
        {address ? (
          <img className={styles.chosen} src={address} alt="" />
        ) : (
          <img src={picture(`faces/${faceOf(playerId)}`)} alt="" />
        )}
      </span>
      Add a Photo
    </SoundButton>
  );
}
