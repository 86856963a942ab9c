import { useEffect } from 'react';
import { prepareConfetti } from '../ui/motion/confetti';
import { mysteryBox } from '../ui/pictures/mysteryBox';
import { type FilmName, type PictureName, preloadInTurn } from '../ui/pictures/picture';
import { prepareTexts } from '../ui/preparedTexts';

type Kind = 'drawing' | 'randomDrawing' | 'guess' | 'groupGuess' | 'eventGuess';

type Images = readonly (PictureName | FilmName)[];

const won: Images = ['fantastic_text', 'pencilo', 'films/pagepeel_', 'reward_banner', 'xp_reward_icn'];
const missed: Images = ['uhh-no', 'grey_page_bg', 'leaves'];
/** Those of the question before giving up come first, since it can be asked at any time. */
const images: Readonly<Record<Kind, Images>> = {
  drawing: [
    'board',
    'sad_pencil',
    'pencilo',
    'xp_reward_icn',
    'xp_icn',
    'films/tick_frame_',
    'groups/share_but_icn',
    'tray_start_but',
  ],
  randomDrawing: ['board', 'sad_pencil', 'artist_img', 'game_over_tick', 'match_found'],
  guess: ['pagepeel_10', 'sad_pencil', ...won, ...missed],
  groupGuess: ['groups/group_points_icn', 'sad_pencil', ...won, 'groups/group_trophy_icn', ...missed],
  eventGuess: [
    'fantastic_text',
    'guess_rush/level_ribbon',
    'guess_rush/empty_bg_1',
    'guess_rush/empty_bg_2',
    'guess_rush/empty_bg_3',
    'guess_rush/guess_rush_timer',
    'tick_icn',
    ...([1, 2, 3, 4, 5] as const).map(mysteryBox),
  ],
};
const masks = ['films/reward_bg_frame_'] as const;

/**
 * Prepares pictures, confetti and texts of a round's last screens during the round. One at a time: all at once would
 * make the pen or the replay stutter.
 */
export function usePreparedEnd(kind: Kind): void {
  useEffect(() => {
    let isHere = true;
    const isWanted = () => isHere;
    void (async () => {
      await preloadInTurn(images[kind], { isWanted });
      if (kind !== 'drawing') {
        await preloadInTurn(masks, { use: 'mask', isWanted });
        if (isHere) await prepareConfetti();
      }
      await prepareTexts(isWanted);
    })();
    return () => {
      isHere = false;
    };
  }, [kind]);
}
