import { useEffect, useMemo } from 'react';
import { pickSquarePhoto, preparePhotos } from '../device/photos';
import { SoundButton } from '../ui/buttons/SoundButton';
import { showPopup } from '../ui/overlays/showPopup';
import { showToast } from '../ui/overlays/toasts';
import styles from './PhotoPicker.module.css';

interface PhotoPickerProps {
  readonly onSource: (source?: 'gallery' | 'camera') => void;
}

function PhotoPicker({ onSource }: PhotoPickerProps) {
  return (
    <div className={styles.page}>
      <section className={styles.panel} aria-label="Choose Photo">
        <h2>Choose Photo</h2>
        <SoundButton onTap={() => onSource('gallery')}>Choose Existing</SoundButton>
        <SoundButton onTap={() => onSource('camera')}>Take Photo</SoundButton>
        <SoundButton onTap={() => onSource()}>Cancel</SoundButton>
      </section>
    </div>
  );
}

/** Lets the player choose a picture; answers it as a square PNG, or nothing. */
export async function choosePhoto(): Promise<Uint8Array | undefined> {
  preparePhotos();
  const popup = showPopup<Uint8Array>((overlay) => (
    <PhotoPicker
      onSource={async (source) => {
        try {
          overlay.close(source && (await pickSquarePhoto(source)));
        } catch (error) {
          console.error('The photo cannot be used', error);
          showToast('This photo cannot be used. Please choose another one');
          overlay.close();
        }
      }}
    />
  ));
  return popup.closed;
}

/** An address under which a picture that is not stored yet can be shown, as long as it is. */
export function usePngAddress(png: Uint8Array | undefined): string | undefined {
  const address = useMemo(
    () => png && URL.createObjectURL(new Blob([png as BlobPart], { type: 'image/png' })),
    [png],
  );
  useEffect(() => () => void (address && URL.revokeObjectURL(address)), [address]);
  return address;
}
