import { useEffect } from 'react';
import { delayMilliseconds } from '../ui/delay';
import { prepareConfetti } from '../ui/motion/confetti';
import { type PictureName, preloadPictures } from '../ui/pictures/picture';
import { frameNames } from '../ui/pictures/pictureNames';

type Turn = 'drawing' | 'guess';

const images: Readonly<Record<Turn, readonly PictureName[]>> = {
  drawing: [
    'pencilo',
    'xp_reward_icn',
    'xp_icn',
    ...frameNames('tick_frame_'),
    'groups/share_but_icn',
    'tray_start_but',
  ],
  guess: [
    'fantastic_text',
    'pencilo',
    ...frameNames('pagepeel_'),
    'reward_banner',
    'xp_reward_icn',
    'uhh-no',
    'grey_page_bg',
    'leaves',
    'sad_pencil',
  ],
};
const masks = frameNames('reward_bg_frame_');
const pause = 100;

/**
 * Gets pictures and confetti of a turn's last screens ready while it is played. One at a time: all at once would
 * hold up the pen or the replay, and at the end the celebration.
 */
export function usePreparedEnd(turn: Turn): void {
  useEffect(() => {
    let isWanted = true;
    const load = async (names: readonly PictureName[], use: 'image' | 'mask') => {
      for (const name of names) {
        await delayMilliseconds(pause);
        if (isWanted) await preloadPictures([name], use);
      }
    };
    void (async () => {
      await load(images[turn], 'image');
      if (turn === 'drawing') return;
      await load(masks, 'mask');
      if (isWanted) await prepareConfetti();
    })();
    return () => {
      isWanted = false;
    };
  }, [turn]);
}
