import { useEffect, useState } from 'react';
import { pngBlob } from '../../device/pngBlob';
import { newGameDrawing } from '../../records/DrawingData';
import { encodeDrawingCommands } from '../../records/drawingStream';
import { newWord } from '../../records/Word';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { PaletteStrip } from '../../ui/colors/PaletteStrip';
import { screenSize } from '../../ui/units';
import { boardRatio } from '../boardRatio';
import { CommandRecorder } from '../CommandRecorder';
import { DrawingBoard } from '../DrawingBoard';
import { DrawingBoardView } from '../DrawingBoardView';
import { DrawingCanvasView } from '../DrawingCanvasView';
import { DrawingController } from '../DrawingController';
import { applyDrawingEvent, type DrawingEvent } from '../drawingEvents';
import { renderDrawingPng } from '../renderDrawingPng';
import { DrawingToolPanel } from '../tools/DrawingToolPanel';
import { DrawingToolsBloc } from '../tools/DrawingToolsBloc';
import { penHandlers, toolHandlers } from '../tools/toolHandlers';
import styles from './DrawingLab.module.css';

const colors = [0xff000000, 0xffff4b55, 0xffffc400, 0xff3fb55b, 0xff34aaff].map((color, ownedIndex) => ({
  color,
  ownedIndex,
  recommendedIndex: -1,
  recommended: false,
  owned: true,
  drawingsLeft: 1,
}));

function newLab() {
  const controller = new DrawingController(
    new CommandRecorder(newGameDrawing('lab', 'lab', 'lab', newWord())),
  );
  const send = (event: DrawingEvent) => applyDrawingEvent(controller, event);
  const tools = new DrawingToolsBloc();
  return {
    controller,
    tools,
    pen: penHandlers(send),
    handlers: toolHandlers(tools, send),
  };
}

/** Shows a board next to its replay and its picture, for developers. */
export default function DrawingLab() {
  const [{ controller, tools, pen, handlers }] = useState(newLab);
  const [replay, setReplay] = useState<DrawingBoard>();
  const [image, setImage] = useState<string>();
  const [note, setNote] = useState('');
  const { width, height: screenHeight } = screenSize();
  const small = width / 2 - 12;

  useEffect(() => {
    void replay?.resetDrawingBoard(small, small / boardRatio, { leadInPause: false });
    return () => replay?.close();
  }, [replay, small]);

  const finish = async () => {
    const drawing = controller.finishDrawing();
    const bytes = Math.round(encodeDrawingCommands(drawing.commands).length * 0.75);
    setReplay(new DrawingBoard(drawing));
    const start = performance.now();
    const png = await renderDrawingPng(drawing);
    const time = Math.round(performance.now() - start);
    if (image) URL.revokeObjectURL(image);
    setImage(png && URL.createObjectURL(pngBlob(png)));
    setNote(`${drawing.commands.length} commands, ${bytes} bytes, picture in ${time} ms`);
  };

  return (
    <main className={styles.lab} style={{ width }}>
      <DrawingCanvasView
        width={width}
        height={width / boardRatio}
        controller={controller}
        pen={pen}
        animateEntrance={false}
      />
      <DrawingToolPanel
        tools={tools}
        totalHeight={(115 * screenHeight) / 844}
        {...handlers}
        palette={
          <PaletteStrip
            entries={colors}
            recommendedFirst={false}
            selectedColor={colors[0]!.color}
            onColor={(color) =>
              handlers.onColorSelected(
                colors.findIndex((entry) => entry.color === color),
                color,
              )
            }
          />
        }
        action={{ label: 'SEND', onTap: finish, hasContent: controller.hasContent }}
      />
      <div className={styles.results}>
        <div className={styles.paper} style={{ width: small, height: small / boardRatio }}>
          {replay && <DrawingBoardView board={replay} width={small} height={small / boardRatio} />}
        </div>
        <div className={styles.paper} style={{ width: small, height: small / boardRatio }}>
          {image && <img src={image} alt="The drawing" />}
        </div>
      </div>
      <div className={styles.controls}>
        <DepthButton
          label="Pause"
          color="secondary"
          fontSize={14}
          height={30}
          onTap={() => replay?.pauseDrawingBoard()}
        />
        <DepthButton label="Resume" fontSize={14} height={30} onTap={() => replay?.redrawBoard()} />
        <DepthButton label="Skip" fontSize={14} height={30} onTap={() => replay?.skipReplayWaits()} />
      </div>
      <p>{note}</p>
    </main>
  );
}
