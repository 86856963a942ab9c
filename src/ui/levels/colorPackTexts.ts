import type { RewardColorPack } from '../../records/RewardContents';
import { pluralize } from '../text';

/** One or two colours are called by their names, more of them a pack. */
export function colorPackTexts(
  { packName, colors, drawings }: RewardColorPack,
  isLabelled = false,
): { readonly title: string; readonly subtitle: string } {
  const lasts = `${drawings} ${pluralize('Drawing', drawings)}`;
  return isLabelled || colors.length <= 2
    ? { title: packName, subtitle: lasts }
    : { title: 'Color Pack', subtitle: `${packName} - ${lasts}` };
}
