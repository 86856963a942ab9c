import { BehaviorSubject } from 'rxjs';
import type { PlacedImage } from '../../drawing/InspirationMode';
import type { InspirationAsset } from '../../records/InspirationAsset';
import type { ImageLayout } from '../../records/UnsentBoard';
import type { Size } from '../../ui/units';
import { type FrameBox, firstBox, movedBox, scaledBox } from './frameBox';

/** A picture on the canvas, moved and sized by the player until tracing begins. */
export class ReferenceFrame implements PlacedImage {
  /** Undefined until both canvas and picture are known. */
  readonly box = new BehaviorSubject<FrameBox | undefined>(undefined);
  /** The canvas to whose size `box` refers. It stays the same when the screen changes its size. */
  canvas: Size | undefined;
  private isFixed = false;
  private ratio: number | undefined;

  /** `layout` is the picture's position from an earlier run of the game. */
  constructor(
    readonly asset: InspirationAsset,
    layout?: ImageLayout,
  ) {
    if (!layout) return;
    this.canvas = layout.canvas;
    this.ratio = layout.box.width / layout.box.height;
    this.box.next(layout.box);
  }

  get layout(): ImageLayout | undefined {
    const { canvas } = this;
    const box = this.box.value;
    return canvas && box && { canvas, box };
  }

  setCanvas(canvas: Size): void {
    if (this.canvas) return;
    this.canvas = canvas;
    this.layOut();
  }

  setRatio(ratio: number): void {
    if (this.ratio !== undefined) return;
    this.ratio = Number.isFinite(ratio) && ratio > 0 ? ratio : 1;
    this.layOut();
  }

  move(dx: number, dy: number): void {
    this.change((box, canvas) => movedBox(box, dx, dy, canvas));
  }

  /** Sets the width, if the picture then fits the canvas. */
  resize(width: number): void {
    this.change((box, canvas) => scaledBox(box, width / box.width, canvas));
  }

  markApplied(): void {
    this.isFixed = true;
  }

  private layOut(): void {
    const { canvas, ratio } = this;
    if (canvas && ratio !== undefined) this.box.next(firstBox(canvas, ratio));
  }

  private change(next: (box: FrameBox, canvas: Size) => FrameBox): void {
    const { canvas } = this;
    const box = this.box.value;
    if (!this.isFixed && canvas && box) this.box.next(next(box, canvas));
  }
}
