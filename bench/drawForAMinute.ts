import { CommandRecorder } from '../src/drawing/CommandRecorder';
import { DrawingController } from '../src/drawing/DrawingController';
import { type GameDrawing, newGameDrawing } from '../src/records/DrawingData';
import { newWord } from '../src/records/Word';

/** Returns a minute of busy drawing at 60 moves a second: strokes of about a second with short pauses. */
export function drawForAMinute(): { drawing: GameDrawing; moves: number } {
  let time = 0;
  const recorder = new CommandRecorder(newGameDrawing('game', 'canvas', 'me', newWord()), () => time);
  const controller = new DrawingController<GameDrawing>(recorder);
  controller.boardFor({ width: 390, height: 405 });
  let moves = 0;
  for (let stroke = 0; time < 60_000; stroke++) {
    controller.penDown({ x: 60 + ((stroke * 83) % 260), y: 60 + ((stroke * 57) % 280) });
    const frames = 40 + ((stroke * 29) % 50);
    for (let frame = 0; frame < frames; frame++) {
      time += 1000 / 60;
      // Like a hand, which starts and stops smoothly.
      const speed = 6 * Math.sin((Math.PI * (frame + 0.5)) / frames) ** 2;
      const direction = stroke + (frame / frames) * (2 + (stroke % 5));
      controller.movePen({ x: Math.cos(direction) * speed, y: Math.sin(direction) * speed });
      moves++;
    }
    controller.penUp();
    time += 250;
  }
  return { drawing: controller.finishDrawing(), moves };
}
