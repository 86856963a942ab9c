import { skip } from 'rxjs';
import type { DrawRound } from '../drawing/DrawRound';
import type { InspirationAsset } from '../records/InspirationAsset';
import { drawingsMade } from '../records/PlayerRecord';
import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { FtueProgressService, FtueStep } from '../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { RemoteConfigService } from '../registry/contracts/RemoteConfigService';
import { service } from '../registry/services';
import { Bloc } from '../state/Bloc';
import type { Release } from '../state/Disposer';
import { preloadSmallPicture } from '../ui/pictures/picture';
import { askToRemoveInspiration, askToReplaceInspiration } from './askAboutInspiration';
import { ReferenceFrame } from './canvas/ReferenceFrame';
import { DrawingInspirationLoader } from './DrawingInspirationLoader';
import { InspirationUsageTracker } from './InspirationUsageTracker';
import { inspirationUses, tracingTip } from './inspirationUses';
import { invitationAfter, lastInvitation } from './invitation';
import { openInspirationStore } from './openInspirationStore';
import { showInspirationIntro } from './showInspirationIntro';

/** Game or group of the drawing, as analytics expect it. */
type InspirationContext =
  | { readonly game_id: string; readonly gameType: string }
  | { readonly group_id: string; readonly gameType: 'group' };

export interface DrawingInspirationOptions {
  readonly round: Pick<DrawRound, 'controller' | 'events'>;
  readonly context: InspirationContext;
  /** Extends the turn's time limit while the player is looking for a picture. Returns a function that restores it. */
  readonly giveTime?: () => Release;
}

export interface DrawingInspirationState {
  /** True if there are pictures for this word. */
  readonly isOffered: boolean;
  /** Text in the owl's speech bubble. */
  readonly bubble?: string;
}

/** Event that the drawing screen's main button sends while a picture is on the board. */
export type InspirationStep = 'StartTracingEvent' | 'ApplyTracingEvent' | 'BackToTracingEvent';

export type DrawingInspirationEvent =
  | { readonly type: 'InspirationBubbleEvent'; readonly text: string }
  | { readonly type: 'HideInspirationBubbleEvent' }
  | { readonly type: 'ShowInspirationIntroEvent' }
  /** Sent when the player taps the owl. */
  | { readonly type: 'OpenInspirationEvent' }
  | { readonly type: InspirationStep | 'ShowPreviewEvent' | 'RemoveInspirationEvent' };

/** Milliseconds for which a card with the word covers the board in a game of two. */
const wordCardTime = 2000;
const bubbleTime = 5000;
const praiseDelay = 2000;
const penEvents = new Set<string>(['PenDownEvent', 'PenMoveEvent', 'PenUpEvent']);

/** Offers pictures to trace on a drawing screen, from the choice to the finished tracing. */
export class DrawingInspiration extends Bloc<DrawingInspirationEvent, DrawingInspirationState> {
  readonly tracker = new InspirationUsageTracker();
  readonly controller;
  private readonly word;
  private loader: DrawingInspirationLoader | undefined;
  private hasDrawn: boolean;
  private hideBubble: Release = () => {};

  constructor(private readonly options: DrawingInspirationOptions) {
    super({ isOffered: false });
    const { controller, events } = options.round;
    this.controller = controller;
    this.hasDrawn = controller.hasDrawingStrokes;
    this.word = controller.drawing.meta.word;
    controller.resumeInspiration((asset, layout) => new ReferenceFrame(asset, layout));
    this.resources.add(() => this.tracker.close());
    this.resources.add(
      events.subscribe(({ type }) => {
        if (type === 'PenDownEvent') this.hasDrawn = true;
        if (penEvents.has(type)) this.tracker.cancelTip();
      }),
    );
    this.resources.add(
      controller.mode.pipe(skip(1)).subscribe(({ mode }) => {
        if (mode === 'none') this.tracker.startInspirationNudge();
        else if (mode === 'position' || mode === 'trace') this.tracker.stopInspirationNudge();
      }),
    );
    this.resources.add(
      controller.inspirationEnds.subscribe(({ asset, isApplied }) => {
        this.log(isApplied ? TrackingEvent.inspirationApplied : TrackingEvent.inspirationRemoved, asset);
        if (isApplied)
          this.sayAfter(praiseDelay, `Well Done! Now\ntouch it up ${this.isGroup ? '& send!' : 'and send'}`);
      }),
    );
    void this.start().catch(reportError);
  }

  protected handle(event: DrawingInspirationEvent): void | Promise<void> {
    const { controller, tracker } = this;
    switch (event.type) {
      case 'InspirationBubbleEvent':
        this.hideBubble();
        this.hideBubble = this.resources.after(bubbleTime, () =>
          this.add({ type: 'HideInspirationBubbleEvent' }),
        );
        return this.emit({ ...this.state, bubble: event.text });
      case 'HideInspirationBubbleEvent':
        this.hideBubble();
        return this.emit({ ...this.state, bubble: undefined });
      case 'ShowInspirationIntroEvent':
        return this.introduce();
      case 'OpenInspirationEvent':
        return this.open();
      case 'StartTracingEvent':
        controller.startTracing();
        return tracker.scheduleTip(() => this.say(tracingTip(inspirationUses())));
      case 'ApplyTracingEvent':
        tracker.cancelTip();
        return controller.applyTracing();
      case 'ShowPreviewEvent':
        tracker.cancelTip();
        return controller.showPreview();
      case 'BackToTracingEvent':
        tracker.cancelTip();
        return controller.backToTracing();
      case 'RemoveInspirationEvent':
        return this.remove();
    }
  }

  private get isGroup(): boolean {
    return this.options.context.gameType === 'group';
  }

  private async start(): Promise<void> {
    const drawings = drawingsMade(service(OwnPlayer).currentPlayer);
    const isEnabled = await service(RemoteConfigService).inspirationEnabled();
    // A first drawing has enough other things to learn.
    if (!isEnabled || this.closed || (drawings === 0 && !this.isGroup)) return;
    const loader = new DrawingInspirationLoader(this.word, this.controller.takenImages);
    this.loader = loader;
    this.resources.add(() => loader.close());
    const assets = await loader.unsavedAssetsByDifficulty();
    if (this.closed || assets.length + loader.savedAssets.length === 0) return;
    this.emit({ ...this.state, isOffered: true });
    void preloadSmallPicture('films/inspiration/owl_idle_animation/insp_owl_idle_');
    this.tracker.welcome();
    this.invite(drawings);
  }

  private invite(drawings: number): void {
    const progress = service(FtueProgressService);
    const invitation = invitationAfter(drawings);
    if (!invitation || this.hasDrawn || progress.doneSteps.includes(FtueStep.inspirationFtue)) return;
    if (drawings >= lastInvitation) progress.markFtueStepDone(FtueStep.inspirationFtue);
    this.sayAfter((this.isGroup ? 0 : wordCardTime) + invitation.delay, invitation.text);
  }

  private sayAfter(delay: number, text: string): void {
    // While a picture is being placed, the bubble would cover it and its buttons.
    this.resources.after(delay, () => this.controller.mode.value.mode === 'none' && this.say(text));
  }

  private say(text: string): void {
    this.add({ type: 'InspirationBubbleEvent', text });
  }

  private async remove(): Promise<void> {
    const { asset } = this.controller.mode.value;
    if (!asset || !(await askToRemoveInspiration(asset))) return;
    this.tracker.cancelTip();
    this.controller.removeInspiration();
  }

  private async open(): Promise<void> {
    this.add({ type: 'HideInspirationBubbleEvent' });
    const { asset } = this.controller.mode.value;
    if (asset && !(await askToReplaceInspiration(asset))) return;
    const progress = service(FtueProgressService);
    if (asset || progress.doneSteps.includes(FtueStep.traceInspirationFtue)) return this.openStore();
    this.add({ type: 'ShowInspirationIntroEvent' });
    progress.markFtueStepDone(FtueStep.traceInspirationFtue);
  }

  private async introduce(): Promise<void> {
    const goOn = this.options.giveTime?.() ?? (() => {});
    let wantsMore: boolean;
    try {
      wantsMore = await showInspirationIntro();
    } finally {
      goOn();
    }
    if (wantsMore && !this.closed) await this.openStore();
  }

  private async openStore(): Promise<void> {
    if (this.loader) await openInspirationStore(this.loader, (asset) => this.place(asset));
  }

  private place(asset: InspirationAsset): void {
    if (this.closed) return;
    this.log(TrackingEvent.inspirationAdded, asset);
    this.add({ type: 'HideInspirationBubbleEvent' });
    this.controller.placeInspiration(asset, new ReferenceFrame(asset));
    service(FtueProgressService).markFtueStepDone(FtueStep.inspirationFtue);
  }

  private log(event: TrackingEvent, { id, costType, difficulty }: InspirationAsset): void {
    service(AppAnalytics).logEvent(event, {
      ...this.options.context,
      word: this.word.word,
      inspiration_id: id,
      inspiration_type: costType,
      inspiration_difficulty: difficulty,
    });
  }
}
