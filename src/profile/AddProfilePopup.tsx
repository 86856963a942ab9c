import { type CSSProperties, useRef, useState } from 'react';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { checkNameProfanity } from '../services/account/checkNameProfanity';
import { DepthButton } from '../ui/buttons/DepthButton';
import { PopupCloseButton } from '../ui/buttons/PopupCloseButton';
import { PopIn } from '../ui/motion/PopIn';
import { prefersReducedMotion } from '../ui/motion/prefersReducedMotion';
import { useClose } from '../ui/overlays/useClose';
import { picture } from '../ui/pictures/picture';
import { isBlank } from '../ui/text';
import { useKeyboardHeight } from '../ui/useKeyboardHeight';
import styles from './AddProfilePopup.module.css';
import { choosePhoto, usePngAddress } from './PhotoPicker';
import { PlayerPhoto } from './PlayerPhoto';
import { CameraAvatar, RoundedImage } from './SpecialAvatars';
import { useNameField } from './useNameField';

interface AddProfilePopupProps {
  /** Called as soon as a picture was chosen, so that it can be uploaded before the name is complete. */
  readonly onPhoto: (photo: Uint8Array) => void;
  readonly onSubmit: (name: string) => void;
  readonly onClose?: () => void;
}

/** Path of the line that Pencilo draws from the left and around the photo. */
const trail =
  'M-150 190C-120 150 -44 178 -12 214 20 250 84 250 96 200 104 168 76 152 66 172 54 198 92 214 104 168 116 96 150 18 196 20 232 22 256 56 298 48';

/** Asks new players for a name and a picture. */
export function AddProfilePopup({ onPhoto, onSubmit, onClose }: AddProfilePopupProps) {
  const close = useClose();
  const [photo, setPhoto] = useState<Uint8Array>();
  const { name, setName, error, isFine } = useNameField('', checkNameProfanity, 250);
  const address = usePngAddress(photo);

  const pickPhoto = async () => {
    const chosen = await choosePhoto();
    if (!chosen) return;
    setPhoto(chosen);
    onPhoto(chosen);
  };
  const field = useRef<HTMLInputElement>(null);
  const length = name.trim().length;
  const isUseful = length >= 3 && length <= 100 && !isBlank(name);
  const submit = () => {
    if (!isUseful || !isFine()) return;
    onSubmit(name);
    close();
  };
  return (
    <div className={styles.page} style={{ '--keys': `${useKeyboardHeight()}px` } as CSSProperties}>
      <div className={styles.town} style={{ backgroundImage: `url("${picture('groups/group_town')}")` }} />
      <PopupCloseButton onClose={onClose} />
      <h2>Add Your Profile</h2>
      <p>This is how your friends see you in the game</p>
      <form
        className={styles.form}
        onSubmit={(event) => {
          event.preventDefault();
          submit();
        }}
      >
        <svg className={styles.trail} viewBox="0 0 390 260" aria-hidden="true">
          {['shadow', 'rim', 'ink'].map((coat) => (
            <path key={coat} data-coat={coat} pathLength="1" d={trail} />
          ))}
          <g>
            <image
              href={picture('pencilo')}
              width="92"
              height="115"
              transform="rotate(24 26 -9) translate(-20 -66)"
            />
            <animateMotion
              dur={prefersReducedMotion() ? '1ms' : '700ms'}
              calcMode="spline"
              keyTimes="0;1"
              keyPoints="0;1"
              keySplines="0.42 0 0.58 1"
              fill="freeze"
              path={trail}
            />
          </g>
        </svg>
        <PopIn delay={250} className={styles.photo}>
          <CameraAvatar size={160} onCamera={pickPhoto}>
            {address ? (
              <RoundedImage size={160} address={address} />
            ) : (
              <PlayerPhoto playerId={service(OwnPlayer).playerId} size={160} />
            )}
          </CameraAvatar>
          <span>{!address && 'Add a Photo'}</span>
        </PopIn>
        <PopIn delay={500} className={styles.name} onComplete={() => field.current?.focus()}>
          <input
            ref={field}
            value={name}
            placeholder="Enter your name"
            aria-label="Name"
            autoComplete="off"
            autoCorrect="off"
            spellCheck={false}
            maxLength={100}
            enterKeyHint="done"
            onChange={({ target }) => setName(target.value)}
          />
          {error && <em role="alert">{error}</em>}
        </PopIn>
        <PopIn delay={600}>
          <DepthButton
            label="Continue"
            width={274}
            height={48}
            fontSize={23}
            disabled={!isUseful || error !== undefined}
            onTap={submit}
          />
        </PopIn>
      </form>
    </div>
  );
}
