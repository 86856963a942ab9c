import { phoneMillis } from '../../../backend/clock';
import { watchLifecycle } from '../../../device/Lifecycle';
import { type AppEvent, AppEventBus } from '../../../registry/contracts/AppEventBus';
import { GroupPlayService, type TurnKey } from '../../../registry/contracts/GroupPlayService';
import { service } from '../../../registry/services';
import { Disposer } from '../../../state/Disposer';
import type { Overlay } from '../../../ui/overlays/overlays';
import {
  extended,
  type IdleStep,
  lookedAtAgain,
  newIdleWatch,
  restored,
  secondPassed,
  touched,
} from './idleRules';
import { showIdleWarning } from './showIdleWarning';

const shopTime = 5;

/** Warns a player who has a canvas but doesn't draw, and sends heartbeats so that the group keeps the turn open. */
export class DrawingIdleWatcher {
  private readonly resources = new Disposer();
  private watch = newIdleWatch(phoneMillis());
  private isAway = false;
  private beats = 0;
  private popup: Overlay | undefined;

  constructor(
    private readonly turn: TurnKey,
    private readonly onLeave: () => void,
    private readonly onDraw = () => {},
  ) {
    this.resources.every(1000, () => {
      if (!this.isAway) this.follow(secondPassed(this.watch, phoneMillis()));
    });
    this.resources.add(
      watchLifecycle((state) => {
        this.isAway = state === 'paused';
        if (!this.isAway) this.follow(lookedAtAgain(this.watch, phoneMillis()));
      }),
    );
    this.resources.add(service(AppEventBus).subscribe((event) => this.handleEvent(event)));
    this.resources.add(() => this.popup?.close());
    this.sendHeartbeat();
  }

  close(): void {
    this.resources.dispose();
  }

  /** Called whenever the player touches the screen. */
  resetIdleCountdown(): void {
    this.watch = touched(this.watch, phoneMillis());
  }

  /** Extends the idle time while the player is busy elsewhere in the game, such as in the shop. */
  extendIdleLimit(minutes: number): void {
    this.watch = extended(this.watch, minutes, phoneMillis());
  }

  restoreIdleLimit(minutes: number): void {
    this.watch = restored(this.watch, minutes, phoneMillis());
  }

  private handleEvent(event: AppEvent): void {
    if (event.type !== 'ShopShownEvent' && event.type !== 'RewardedAdShownEvent') return;
    if (event.shown) this.extendIdleLimit(shopTime);
    else this.restoreIdleLimit(shopTime);
  }

  private follow({ watch, popup, beats }: IdleStep): void {
    if (this.resources.disposed) return;
    this.watch = watch;
    if (popup === 'close') this.popup?.close();
    if (popup === 'open' && !this.popup?.open) {
      this.popup = showIdleWarning({
        onDraw: () => {
          this.resetIdleCountdown();
          this.onDraw();
        },
        onGiveUp: this.onLeave,
      });
    }
    if (beats) this.sendHeartbeat();
  }

  private sendHeartbeat(): void {
    this.beats += 1;
    service(GroupPlayService).sendHeartbeat(this.turn, this.beats);
  }
}
