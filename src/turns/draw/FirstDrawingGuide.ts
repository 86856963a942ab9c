import type { DrawEvent, DrawRound } from '../../drawing/DrawRound';
import type { DrawingGuideState } from '../../drawScreen/DrawScreenBody';
import { TrackingFtueStep } from '../../records/tracking';
import { FtueProgressService, FtueStep } from '../../registry/contracts/FtueProgressService';
import { service } from '../../registry/services';
import { logFtueStep } from '../../services/analytics/logFtueStep';
import { Bloc } from '../../state/Bloc';

const startHintTime = 3000;

/** Explains the tools in the first drawing of players who skipped the practice game. */
export class FirstDrawingGuide extends Bloc<DrawEvent, DrawingGuideState> {
  constructor(
    round: Pick<DrawRound, 'events'>,
    readonly isDue: boolean,
  ) {
    super(isDue ? 'size' : 'over');
    if (!isDue) return;
    this.resources.add(round.events.subscribe((event) => this.add(event)));
  }

  begin(): void {
    if (this.isDue) logFtueStep(TrackingFtueStep.drawing);
  }

  protected handle({ type }: DrawEvent): void {
    const step = this.state;
    if (type === 'PenSizeEvent' && step === 'size') this.emit('color');
    if (type === 'PenColorEvent' && step === 'color') {
      this.emit('canvas');
      this.resources.after(startHintTime, () => {
        if (this.state === 'canvas') this.emit('free');
      });
    }
    if (type === 'PenDownEvent' && (step === 'canvas' || step === 'free')) {
      logFtueStep(TrackingFtueStep.drawingStart);
      service(FtueProgressService).markFtueStepDone(FtueStep.drawFtue);
      this.emit('over');
    }
  }
}
