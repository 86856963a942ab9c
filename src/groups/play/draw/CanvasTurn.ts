import { combineLatest } from 'rxjs';
import { isDrawing, turnOf } from '../../../data/groups/canvasRules';
import { isGroupMember } from '../../../data/groups/membershipRules';
import type { Group } from '../../../records/groups/Group';
import { emptyGroupSlot, type GroupSlot } from '../../../records/groups/GroupSlot';
import { GroupPlayService, type TurnKey } from '../../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { openGroupHomeScreen } from '../../../services/groups/groupNavigation';
import { Bloc } from '../../../state/Bloc';
import type { Release } from '../../../state/Disposer';
import { inTime } from '../../../state/waits';
import { requestWithSpinner } from '../../../ui/loading/requestWithSpinner';
import { showFailed, showToast } from '../../../ui/overlays/toasts';
import { DrawingIdleWatcher } from './DrawingIdleWatcher';

export type CanvasTurnState =
  | { readonly type: 'held' }
  /** The player's turn has ended without the player. `slot` is the canvas's current state. */
  | { readonly type: 'lost'; readonly slot: GroupSlot }
  /** The player was removed, or the group deleted. The page on top tells the player. */
  | { readonly type: 'out' }
  | { readonly type: 'claiming' }
  | { readonly type: 'leaving' };

export type CanvasTurnEvent =
  /** The empty slot stands for a canvas that is out of the player's reach. */
  | { readonly type: 'SlotChangedEvent'; readonly slot: GroupSlot }
  /** Claims the same canvas again if it is still free. */
  | { readonly type: 'GroupClaimAgainEvent' }
  /** Releases the canvas and opens the group's home. */
  | { readonly type: 'GroupLeaveCanvasEvent' };

/** Milliseconds after which the player may leave even if the canvas isn't released yet. The request continues. */
const releaseTimeout = 3000;
/** Minutes for which the player may look for a reference image without a warning. */
const maxSearchMinutes = 65;

/** The player's turn on a canvas, while one of its pages is open. */
export class CanvasTurn extends Bloc<CanvasTurnEvent, CanvasTurnState> {
  private readonly play = service(GroupPlayService);
  private readonly playerId = service(OwnPlayer).playerId;
  private watcher: DrawingIdleWatcher | undefined;
  private slot = emptyGroupSlot;

  constructor(
    private readonly group: Group,
    private turnKey: TurnKey,
    /** Called when the player answers the warning that friends are waiting. */
    private readonly onDraw?: () => void,
  ) {
    super({ type: 'held' });
    this.watch();
    this.resources.add(() => this.rest());
    const { groupId, slotId } = turnKey;
    this.resources.add(
      combineLatest([
        this.play.slotStream(groupId, slotId),
        service(GroupsService).groupStream(groupId),
      ]).subscribe(([slot, latest]) => {
        const isIn = latest !== undefined && isGroupMember(latest, this.playerId);
        this.add({ type: 'SlotChangedEvent', slot: isIn ? slot : emptyGroupSlot });
      }),
    );
  }

  get key(): TurnKey {
    return this.turnKey;
  }

  /** Called whenever the player touches the screen. */
  touch(): void {
    this.watcher?.resetIdleCountdown();
  }

  /**
   * Extends the idle time while the player looks for a reference image. Returns a function that ends the extension.
   */
  giveTime(): Release {
    const { watcher } = this;
    watcher?.extendIdleLimit(maxSearchMinutes);
    return () => watcher?.restoreIdleLimit(maxSearchMinutes);
  }

  /** Stops the idle timer, for example while the drawing is being sent. */
  rest(): void {
    this.watcher?.close();
    this.watcher = undefined;
  }

  watch(): void {
    this.rest();
    if (this.state.type !== 'held') return;
    const leave = () => this.add({ type: 'GroupLeaveCanvasEvent' });
    this.watcher = new DrawingIdleWatcher(this.turnKey, leave, this.onDraw);
  }

  protected handle(event: CanvasTurnEvent): void | Promise<void> {
    switch (event.type) {
      case 'SlotChangedEvent':
        return this.follow(event.slot);
      case 'GroupClaimAgainEvent':
        return this.claimAgain();
      case 'GroupLeaveCanvasEvent':
        return this.leave();
    }
  }

  private follow(slot: GroupSlot): void {
    const { type } = this.state;
    this.slot = slot;
    if (type === 'leaving') return;
    if (slot.id === '') {
      this.rest();
      if (type !== 'out') this.emit({ type: 'out' });
      return;
    }
    if (!isDrawing(slot, this.playerId)) {
      if (type === 'claiming') return;
      this.rest();
      this.emit({ type: 'lost', slot });
      return;
    }
    const turn = turnOf(slot);
    if (type === 'held' && turn === this.turnKey.turn) return;
    // The player has claimed the canvas again, here or on another phone.
    this.turnKey = { ...this.turnKey, turn };
    this.emit({ type: 'held' });
    this.watch();
  }

  private async claimAgain(): Promise<void> {
    if (this.state.type !== 'lost') return;
    this.emit({ type: 'claiming' });
    const { groupId, slotId } = this.turnKey;
    const outcome = await requestWithSpinner({
      name: `draw on ${slotId}`,
      send: () => this.play.claimSlot(groupId, slotId),
      onResult: (answer) => answer,
    });
    if (outcome === 'claimed' || !this.isClaiming) return;
    if (outcome === 'taken') showToast('Too late: somebody else was faster.');
    else if (outcome) showFailed();
    // After a timeout (`outcome` is undefined) the canvas's own stream tells whether the claim succeeded.
    this.emit({ type: 'lost', slot: this.slot });
  }

  /** Read again after the request, since the canvas's stream may have changed the state in the meantime. */
  private get isClaiming(): boolean {
    return this.state.type === 'claiming';
  }

  private async leave(): Promise<void> {
    if (this.state.type === 'leaving') return;
    this.emit({ type: 'leaving' });
    this.rest();
    await inTime(releaseTimeout, this.play.releaseSlotClaim(this.turnKey));
    if (!this.closed) openGroupHomeScreen(this.group);
  }
}
