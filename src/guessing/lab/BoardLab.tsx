import { useEffect, useMemo, useState } from 'react';
import { sketches } from '../../../server/players/sketches';
import { DrawingBoard } from '../../drawing/DrawingBoard';
import { newGameDrawing } from '../../records/DrawingData';
import type { GuessMove } from '../../records/GuessCommand';
import { newGuessRecord } from '../../records/GuessRecord';
import { packGuessLog, unpackGuessLog } from '../../records/guessLog';
import { newWord } from '../../records/Word';
import { delayMilliseconds } from '../../ui/delay';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { showToast } from '../../ui/overlays/toasts';
import type { Size } from '../../ui/units';
import { pickIndex } from '../../words/random';
import { applyGuessCommand } from '../board/applyGuessCommand';
import { BoardStage } from '../board/BoardStage';
import { CoachHand } from '../board/CoachHand';
import { GuessBoardBody } from '../board/GuessBoardBody';
import { bombTargets, type PowerUp, revealHintLetter, revealLetterAt } from '../board/powerUps';
import { ReplayBoardView } from '../board/ReplayBoardView';
import {
  moveTileIfChanged,
  newTileBoard,
  placeTileInFirstSlot,
  recallAllTiles,
  removeBoardTiles,
  restoreTileBoard,
  returnTileToPool,
  shuffleTiles,
} from '../board/TileBoard';
import { GuessLogRecorder } from '../GuessLogRecorder';
import styles from './BoardLab.module.css';

const words = sketches.words();

/**
 * A word on the board beside its drawing: `/lab/board?word=…`, with `&coach` as a newcomer sees it.
 * Close replays what was played.
 */
export default function BoardLab() {
  const [word, setWord] = useState(
    () => new URLSearchParams(location.search).get('word')?.toUpperCase() || words[0]!,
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
          {words.map((known) => (
            <option key={known} value={known} />
          ))}
        </datalist>
      </header>
      <BoardGame key={word} word={word} />
    </ScreenBackground>
  );
}

function newGame(word: string) {
  const board = newTileBoard(word);
  const turn = { dkey: '', word, tileSet: board.tileSet, pid: '', gid: '', cid: '' };
  return { stage: new BoardStage(board), recorder: new GuessLogRecorder(newGuessRecord(turn)) };
}

function BoardGame({ word }: { readonly word: string }) {
  const [{ stage, recorder }, setGame] = useState(() => newGame(word));
  const [owned, setOwned] = useState({ hint: 2, bullseye: 0, bomb: 1 });
  const [isChoosing, setChoosing] = useState(false);
  const [isCoached, setCoached] = useState(() => new URLSearchParams(location.search).has('coach'));
  const replay = useMemo(() => {
    const sketch = sketches.drawing(word) ?? sketches.drawing(words[0]!)!;
    const drawing = newGameDrawing('', '', '', { ...newWord(), word });
    const { canvasSize, drawingTime } = sketch;
    return new DrawingBoard({
      ...drawing,
      commands: [...sketch.commands],
      meta: { ...drawing.meta, canvasSize, drawingTime },
    });
  }, [word]);
  useEffect(() => () => replay.close(), [replay]);

  const record = (move: GuessMove, step: unknown) => {
    if (step) recorder.recordMove(move);
  };
  const use = (boost: PowerUp) => setOwned((owned) => ({ ...owned, [boost]: Math.max(0, owned[boost] - 1) }));

  const replayGuess = async () => {
    const log = packGuessLog(recorder.record.commands);
    showToast(`${recorder.record.commands.length} moves in ${log.length} characters`);
    const again = new BoardStage(restoreTileBoard(word, recorder.record.tileSet));
    setGame({ stage: again, recorder });
    for (const command of unpackGuessLog(log)) {
      await delayMilliseconds(Math.max(50, command.ctime));
      again.apply(applyGuessCommand(again.board, command));
    }
  };

  return (
    <GuessBoardBody
      stage={stage}
      title={<p className={styles.title}>{`You are guessing ${word}`}</p>}
      drawing={(size) => <Drawing replay={replay} size={size} />}
      owned={owned}
      onTapPoolTile={(index) =>
        record({ type: 'guessLetter', index }, stage.apply(placeTileInFirstSlot(stage.board, index)))
      }
      onTapSlot={(index) =>
        record({ type: 'recallLetter', index }, stage.apply(returnTileToPool(stage.board, index)))
      }
      onDropTile={(tileIndexA, tileIndexB) =>
        record(
          { type: 'swapTiles', tileIndexA, tileIndexB },
          stage.apply(moveTileIfChanged(stage.board, tileIndexA, tileIndexB)),
        )
      }
      onShuffle={() => {
        const seed = pickIndex(Math.random, 100);
        record({ type: 'shuffleV2', seed }, stage.apply(shuffleTiles(stage.board, seed)));
      }}
      onRecall={() => record({ type: 'recall' }, stage.apply(recallAllTiles(stage.board)))}
      onHint={() => {
        const step = stage.apply(revealHintLetter(stage.board));
        if (!step) return;
        record({ type: 'useBulbV2', index: step.move.slot, tile: step.move.source }, step);
        use('hint');
      }}
      onBullseye={() => setChoosing(true)}
      onChooseSlot={
        isChoosing
          ? (slot) => {
              setChoosing(false);
              const step = stage.apply(revealLetterAt(stage.board, slot));
              if (step) record({ type: 'useBullseyeV2', index: slot, tile: step.move.source }, step);
              use('bullseye');
            }
          : undefined
      }
      onBomb={() => {
        const indexes = bombTargets(stage.board);
        record({ type: 'useBombV2', indexes }, stage.apply(removeBoardTiles(stage.board, indexes)));
        use('bomb');
      }}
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
