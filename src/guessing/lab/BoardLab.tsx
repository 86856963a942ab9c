import { useEffect, useMemo, useState } from 'react';
import drawings from '../../../assets/data/generated/drawings.json?url';
import { type DrawingLibrary, openDrawingLibrary } from '../../data/drawings/DrawingLibrary';
import { DrawingBoard } from '../../drawing/DrawingBoard';
import { ReplayBoardView } from '../../drawing/ReplayBoardView';
import type { Boost } from '../../records/boosts';
import { newGameDrawing } from '../../records/DrawingData';
import { packGuessLog, unpackGuessLog } from '../../records/guessLog';
import { noPowerups, type PowerupCounts } from '../../records/PowerupCounts';
import { newWord } from '../../records/Word';
import { useLoaded } from '../../state/useLoaded';
import { delayMilliseconds } from '../../state/waits';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { useHolder } from '../../ui/navigation/pageHooks';
import { showToast } from '../../ui/overlays/toasts';
import type { Size } from '../../ui/units';
import { applyGuessCommand } from '../board/applyGuessCommand';
import { BoardStage } from '../board/BoardStage';
import { boostEffects } from '../board/boostEffects';
import { CoachHand } from '../board/CoachHand';
import { GuessBoardBody } from '../board/GuessBoardBody';
import { restoreTileBoard } from '../board/TileBoard';
import { GuessPlay } from '../GuessPlay';
import styles from './BoardLab.module.css';

/**
 * A word on the board next to its drawing, for developers: `/lab/board?word=…`, with `&coach` as a new player sees
 * it. Close replays what was played.
 */
export default function BoardLab() {
  const library = useLoaded(async () => openDrawingLibrary(await (await fetch(drawings)).json()));
  const [word, setWord] = useState(
    () => new URLSearchParams(location.search).get('word')?.toUpperCase() || 'CACTUS',
  );
  return (
    <ScreenBackground className={styles.screen}>
      <header className={styles.header}>
        <input
          aria-label="Word"
          defaultValue={word}
          list="words"
          onKeyDown={(event) => event.key === 'Enter' && setWord(event.currentTarget.value.toUpperCase())}
        />
        <datalist id="words">
          {library?.words().map((known) => (
            <option key={known} value={known} />
          ))}
        </datalist>
      </header>
      {library && <BoardGame key={word} word={word} library={library} />}
    </ScreenBackground>
  );
}

interface BoardGameProps {
  readonly word: string;
  readonly library: DrawingLibrary;
}

function BoardGame({ word, library }: BoardGameProps) {
  const play = useHolder(() => new GuessPlay({ dkey: '', word, pid: '', gid: '', cid: '' }));
  const [replayed, setReplayed] = useState<BoardStage>();
  const [owned, setOwned] = useState<PowerupCounts>({ ...noPowerups, hint: 2, bomb: 1 });
  const [waiting, setWaiting] = useState<Boost>();
  const [isCoached, setCoached] = useState(() => new URLSearchParams(location.search).has('coach'));
  const replay = useMemo(() => {
    const drawing = newGameDrawing('', '', '', { ...newWord(), word });
    const { commands, canvasSize, drawingTime } = library.drawing(word) ?? library.drawing('SMILE')!;
    return new DrawingBoard({
      ...drawing,
      commands: [...commands],
      meta: { ...drawing.meta, canvasSize, drawingTime },
    });
  }, [word, library]);
  useEffect(() => () => replay.close(), [replay]);

  const pay = (boost: Boost) => {
    setOwned((owned) => ({ ...owned, [boost]: Math.max(0, owned[boost] - 1) }));
    return true;
  };

  const replayGuess = async () => {
    const { commands, tileSet } = play.recorder.record;
    const log = packGuessLog(commands);
    showToast(`${commands.length} moves in ${log.length} characters`);
    const again = new BoardStage(restoreTileBoard(word, tileSet));
    setReplayed(again);
    for (const command of unpackGuessLog(log)) {
      await delayMilliseconds(Math.max(50, command.ctime));
      again.apply(applyGuessCommand(again.board, command));
    }
    await delayMilliseconds(1000);
    setReplayed(undefined);
  };

  const tapBoost = (boost: Boost, slot?: number) => {
    const mustChoose = boostEffects[boost].asksForSlot && slot === undefined;
    setWaiting(mustChoose ? boost : undefined);
    if (!mustChoose) play.applyBoost(boost, () => pay(boost), slot);
  };
  return (
    <GuessBoardBody
      stage={replayed ?? play.stage}
      title={<p className={styles.title}>{`You are guessing ${word}`}</p>}
      drawing={(size) => <Drawing replay={replay} size={size} />}
      owned={owned}
      onTapPoolTile={(index) => play.placeLetter(index)}
      onTapSlot={(index) => play.recallLetter(index)}
      onDropTile={(from, to) => play.swapTiles(from, to)}
      onShuffle={() => play.shuffle()}
      onRecall={() => play.recallAll()}
      onBoost={tapBoost}
      onChooseSlot={waiting && ((slot) => tapBoost(waiting, slot))}
      coach={isCoached && <CoachHand />}
      onNudgeOff={isCoached ? () => setCoached(false) : undefined}
      onFastForward={() => replay.skipReplayWaits()}
      onClose={replayGuess}
    />
  );
}

function Drawing({
  replay,
  size: { width, height },
}: {
  readonly replay: DrawingBoard;
  readonly size: Size;
}) {
  useEffect(() => {
    void replay.resetDrawingBoard(width, height);
  }, [replay, width, height]);
  return <ReplayBoardView board={replay} width={width} height={height} />;
}
