import { filter, firstValueFrom } from 'rxjs';
import { delayMilliseconds } from '../ui/delay';
import { appNavigator, type RouteName } from '../ui/navigation/Navigator';
import { type PictureName, preloadOneByOne } from '../ui/pictures/picture';
import { prepareTexts, type TextSizes } from '../ui/preparedTexts';
import { preloadPage } from './routeTable';

const pages: readonly RouteName[] = [
  '/loadGame',
  '/createGame',
  '/waitPage',
  '/guess',
  '/playback',
  '/wordSelection',
  '/draw',
  '/randomMatch',
  '/shop',
];
/** What the first screens of a turn show and say. */
const pictures: readonly PictureName[] = [
  'back_button',
  'word_refresh_icn',
  'pencil_icn',
  'color_palette',
  'undo',
  'eraser_icn',
  'trash',
  'empty_tile',
  'guess_fastfrwrd_btn',
  'guess_close_btn',
  'shuffle_icn',
  'return_icn',
  'boost_hint_icn',
  'boost_bullseye_icn',
  'boost_bomb_icn',
];
const texts: TextSizes = {
  400: [12],
  500: [16],
  600: [16],
  700: [13, 20],
  800: [20, 21, 22],
  900: [15, 17, 20, 27, 30],
};

/** All at once would freeze home for a moment. */
const pause = 50;

/** Once home is there, the way through a game needs no line any more, and its screens come up at once. */
export async function prepareGame(): Promise<void> {
  await firstValueFrom(appNavigator.stack.pipe(filter((stack) => stack[0]?.name === '/home')));
  await delayMilliseconds(1500);
  for (const page of pages) {
    await delayMilliseconds(pause);
    await preloadPage(page);
  }
  await preloadOneByOne(pictures);
  await prepareTexts(texts);
}
