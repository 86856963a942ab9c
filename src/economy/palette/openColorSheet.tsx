import { showAppDialog } from '../../ui/overlays/showAppDialog';
import { ColorSheet, type ColorSheetProps } from './ColorSheet';

/** Shows the colours one by one, and sells those that suit the word. */
export async function openColorSheet(sheet: ColorSheetProps): Promise<void> {
  await showAppDialog(() => <ColorSheet {...sheet} />, { barrier: 'rgb(0 0 5 / 0.75)' });
}
