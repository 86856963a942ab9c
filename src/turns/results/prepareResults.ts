import { delayMilliseconds } from '../../ui/delay';
import { prepareConfetti } from '../../ui/motion/confetti';
import { type PictureName, preloadPictures } from '../../ui/pictures/picture';
import { frameNames } from '../../ui/pictures/pictureNames';

const pictures: readonly PictureName[] = [
  'fantastic_text',
  'pencilo',
  ...frameNames('pagepeel_'),
  'reward_banner',
  'xp_reward_icn',
  'uhh-no',
  'grey_page_bg',
  'leaves',
  'sad_pencil',
];
const masks = frameNames('reward_bg_frame_');
const pause = 100;

/**
 * Gets pictures and confetti of the result screens ready while a turn is played. One at a time: all at once would hold up
 * the replay, and at the end the celebration. Answers how to stop.
 */
export function prepareResults(): () => void {
  let isWanted = true;
  void (async () => {
    for (const name of [...pictures, ...masks]) {
      await delayMilliseconds(pause);
      if (!isWanted) return;
      await preloadPictures([name], masks.includes(name) ? 'mask' : 'image');
    }
    await prepareConfetti();
  })();
  return () => {
    isWanted = false;
  };
}
