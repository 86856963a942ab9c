import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import '../../src/ui/global.css';
import { AnswerRow } from '../../src/guessing/board/AnswerRow';
import { BoardStage } from '../../src/guessing/board/BoardStage';
import { revealLetterAt } from '../../src/guessing/board/boostSteps';
import {
  moveTileIfChanged,
  placeTileInFirstSlot,
  restoreTileBoard,
  returnTileToPool,
  type TileBoard,
} from '../../src/guessing/board/TileBoard';
import { TileGrid } from '../../src/guessing/board/TileGrid';
import { readWordFile } from '../../src/words/readWordFile';
import { WordDataService } from '../../src/words/WordDataService';

let stage: BoardStage;
const root = createRoot(document.body.appendChild(document.createElement('main')));

/** Shows a board with known letters, connected as on the guessing screen. */
function deal(word: string, tileSet: string): void {
  stage = new BoardStage(restoreTileBoard(word, tileSet));
  const actions = {
    onTapPoolTile: (index: number) => void stage.apply(placeTileInFirstSlot(stage.board, index)),
    onTapSlot: (slot: number) => void stage.apply(returnTileToPool(stage.board, slot)),
    onDropTile: (from: number, to: number) => void stage.apply(moveTileIfChanged(stage.board, from, to)),
  };
  flushSync(() =>
    root.render(
      <div key={Math.random()} style={{ paddingTop: 300 }}>
        <AnswerRow stage={stage} {...actions} />
        <TileGrid stage={stage} onShuffle={() => {}} onRecall={() => {}} {...actions} />
      </div>,
    ),
  );
}

const letters = (places: TileBoard['slots']) => places.map((tile) => tile?.letter ?? '.').join('');

/** Returns the number of frames from lifting the finger until another letter shows in the answer. */
function framesUntilShown(): Promise<number> {
  const shown = () => document.querySelectorAll('[aria-label="Your answer"] button').length;
  const before = shown();
  return new Promise((resolve) => {
    const lifted = () => {
      let frames = 0;
      const look = () => {
        frames += 1;
        if (shown() > before || frames > 60) resolve(frames);
        else requestAnimationFrame(look);
      };
      requestAnimationFrame(look);
    };
    addEventListener('pointerup', lifted, { once: true, capture: true });
  });
}

const files = import.meta.glob<string>(
  '../../assets/data/generated/{word_packs,special_category_words}.data',
  {
    query: '?url',
    import: 'default',
    eager: true,
  },
);

async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** Returns the time until the words are ready, and that of the bare requests for their files. */
async function timesToLoadWords(): Promise<{ words: number; requests: number }> {
  const request = async (file: string) => (await fetch(file, { cache: 'no-store' })).text();
  const requests = await timeOf(() => Promise.all(Object.values(files).map(request)));
  const data = new WordDataService(readWordFile);
  const words = await timeOf(data.loadWordData);
  if (data.specialWordsByCategory.size === 0) throw new Error('The special words are missing');
  return { words, requests };
}

Object.assign(window, {
  deal,
  framesUntilShown,
  timesToLoadWords,
  reveal: (slot: number) => void stage.apply(revealLetterAt(stage.board, slot)),
  answer: () => letters(stage.board.slots),
  pool: () => letters(stage.board.pool),
});
