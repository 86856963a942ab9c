import { useState } from 'react';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { checkNameProfanity } from '../services/account/checkNameProfanity';
import { DepthButton } from '../ui/buttons/DepthButton';
import { PopupCloseButton } from '../ui/buttons/PopupCloseButton';
import { PopIn } from '../ui/motion/PopIn';
import { useClose } from '../ui/overlays/useClose';
import styles from './AddProfilePopup.module.css';
import { choosePhoto, usePngAddress } from './PhotoPicker';
import { PlayerPhoto } from './PlayerPhoto';
import { CameraAvatar, RoundedImage } from './SpecialAvatars';
import { useNameField } from './useNameField';

interface AddProfilePopupProps {
  /** A picture was chosen; it may be stored at once. */
  readonly onPhoto: (photo: Uint8Array) => void;
  readonly onSubmit: (name: string) => void;
  readonly onClose?: () => void;
}

/** Asks new players for a name and a picture that friends will know. */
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
  const length = name.trim().length;
  const submit = () => {
    if (!isFine()) return;
    onSubmit(name);
    close();
  };
  return (
    <div className={styles.page}>
      <PopupCloseButton onClose={onClose} />
      <h2>Add Your Profile</h2>
      <p>This is how your friends see you in the game</p>
      <PopIn delay={250} className={styles.photo}>
        <CameraAvatar size={160} onCamera={pickPhoto}>
          {address ? (
            <RoundedImage size={160} address={address} />
          ) : (
            <PlayerPhoto playerId={service(OwnPlayer).playerId} size={160} />
          )}
        </CameraAvatar>
        {!address && <span>Add a Photo</span>}
      </PopIn>
      <PopIn delay={500} className={styles.name}>
        <input
          value={name}
          placeholder="Enter your name"
          aria-label="Name"
          maxLength={100}
          onChange={({ target }) => setName(target.value)}
        />
        {error && <em role="alert">{error}</em>}
      </PopIn>
      <PopIn delay={600}>
        <DepthButton
          label="Continue"
          width={250}
          fontSize={24}
          disabled={length < 3 || length > 100 || error !== undefined}
          onTap={submit}
        />
      </PopIn>
    </div>
  );
}
