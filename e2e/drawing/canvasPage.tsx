import { createRoot } from 'react-dom/client';
import { boardRatio } from '../../src/drawing/boardRatio';
import { CommandRecorder } from '../../src/drawing/CommandRecorder';
import { DrawingCanvasView } from '../../src/drawing/DrawingCanvasView';
import { DrawingController } from '../../src/drawing/DrawingController';
import { applyDrawingEvent, type DrawingEvent } from '../../src/drawing/drawingEvents';
import { DrawingToolPanel } from '../../src/drawing/tools/DrawingToolPanel';
import { DrawingToolsBloc } from '../../src/drawing/tools/DrawingToolsBloc';
import { penHandlers, toolHandlers } from '../../src/drawing/tools/toolHandlers';
import { newGameDrawing } from '../../src/records/DrawingData';
import { newWord } from '../../src/records/Word';
import { followMissedTaps } from '../../src/ui/followMissedTaps';
import '../../src/ui/global.css';

const controller = new DrawingController(new CommandRecorder(newGameDrawing('', '', '', newWord())));
const send = (event: DrawingEvent) => applyDrawingEvent(controller, event);
const pen = penHandlers(send);
const tools = new DrawingToolsBloc();
document.body.style.margin = '0';
followMissedTaps();
const root = createRoot(document.body.appendChild(document.createElement('div')));

function show(width: number) {
  root.render(
    <>
      <DrawingCanvasView
        width={width}
        height={width / boardRatio}
        controller={controller}
        pen={pen}
        animateEntrance={false}
      />
      <DrawingToolPanel tools={tools} totalHeight={115} palette={null} {...toolHandlers(tools, send)} />
    </>,
  );
}
show(390);

function isInk(x: number, y: number): boolean {
  const canvas = document.querySelector('canvas')!;
  const ratio = canvas.width / canvas.clientWidth;
  return canvas.getContext('2d')!.getImageData(x * ratio, y * ratio, 1, 1).data[3]! > 200;
}

const commands = () => controller.mainLayer.recorder.drawing.commands.map(({ type }) => type);
Object.assign(window, { show, isInk, commands });
