import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { choosesPhotosAsFiles, type PhotoSource, pickPhoto, squarePng } from '../device/photos';
import { pngBlob } from '../device/pngBlob';
import { listen } from '../state/listen';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { showPopup } from '../ui/overlays/showPopup';
import { showToast } from '../ui/overlays/toasts';
import { useClose } from '../ui/overlays/useClose';
import { playSound } from '../ui/playSound';
import styles from './PhotoPicker.module.css';

function PhotoPicker() {
  const close = useClose();
  const [isBusy, setBusy] = useState(false);
  /** Closes with the picture at this address, or without one. */
  const take = async (address: string | undefined) => {
    setBusy(true);
    try {
      close(address && (await squarePng(address)));
    } catch (error) {
      console.error('The photo cannot be used', error);
      showToast('This photo cannot be used. Please choose another one');
      close();
    } finally {
      if (address) URL.revokeObjectURL(address);
    }
  };
  const option = (source: PhotoSource, label: string) =>
    choosesPhotosAsFiles() ? (
      <PhotoFile source={source} label={label} onChoose={take} />
    ) : (
      <SoundButton onTap={async () => take(await pickPhoto(source))}>{label}</SoundButton>
    );
  return (
    <div className={styles.page}>
      <section className={styles.panel} aria-label="Choose Photo">
        <h2>Choose Photo</h2>
        {option('gallery', 'Choose Existing')}
        {option('camera', 'Take Photo')}
        <SoundButton onTap={() => close()}>Cancel</SoundButton>
        {isBusy && (
          <div className={styles.busy}>
            <LoadingSpinner />
          </div>
        )}
      </section>
    </div>
  );
}

interface PhotoFileProps {
  readonly source: PhotoSource;
  readonly label: string;
  /** Gets the file's address, or undefined if the player cancelled. */
  readonly onChoose: (address: string | undefined) => void;
}

/** A file input that looks like the other options. */
function PhotoFile({ source, label, onChoose }: PhotoFileProps) {
  const field = useRef<HTMLInputElement>(null);
  const cancel = useEffectEvent(() => onChoose(undefined));
  useEffect(() => listen(field.current!, { cancel }), []);
  return (
    <label className={styles.file}>
      {label}
      <input
        ref={field}
        type="file"
        accept="image/*"
        capture={source === 'camera' ? 'environment' : undefined}
        onClick={() => playSound('audio/button_sound.mp3')}
        onChange={({ target }) => {
          const file = target.files?.[0];
          if (file) onChoose(URL.createObjectURL(file));
        }}
      />
    </label>
  );
}

/** Lets the player choose a picture. Returns it as a square PNG, or undefined if the player cancelled. */
export function choosePhoto(): Promise<Uint8Array | undefined> {
  return showPopup<Uint8Array>(<PhotoPicker />).closed;
}

/** Returns an address for showing a picture that isn't uploaded yet. Valid while the component is mounted. */
export function usePngAddress(png: Uint8Array | undefined): string | undefined {
  const address = useMemo(() => png && URL.createObjectURL(pngBlob(png)), [png]);
  useEffect(() => () => void (address && URL.revokeObjectURL(address)), [address]);
  return address;
}
