import { Subject } from 'rxjs';
import type { Group } from '../../../records/groups/Group';
import type { GroupSlot } from '../../../records/groups/GroupSlot';
import { FtueProgressService, FtueStep } from '../../../registry/contracts/FtueProgressService';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { Bloc } from '../../../state/Bloc';
import { followCanvases, nextPlayable, orderCanvases } from './canvasStatus';
import { isCoachingDue } from './coach/isCoachingDue';
import { playCanvas } from './playCanvas';

export interface GroupHomeState {
  readonly group: Group;
  /** In the order of the first look; missing until they are known. */
  readonly canvases?: readonly GroupSlot[];
  /** Canvases that came while the player was looking. */
  readonly added: ReadonlySet<string>;
  /** The canvas in the middle; the place after the last one is that for a new canvas. */
  readonly index: number;
  readonly isPreparing: boolean;
  /** Newcomers are told what each canvas means, until they have tapped one. */
  readonly isCoached: boolean;
  /** Whoever wants to tell something takes turns. */
  readonly speaker?: Speaker | undefined;
}

export type Speaker = 'coach' | 'news' | 'goals';

export type GroupHomeEvent =
  | { readonly type: 'GroupChangedEvent'; readonly group: Group }
  | { readonly type: 'SlotsChangedEvent'; readonly slots: readonly GroupSlot[] }
  | { readonly type: 'PageTurnedEvent'; readonly index: number }
  | { readonly type: 'PlaySlotEvent'; readonly slot: GroupSlot }
  /** The new canvas has been welcomed. */
  | { readonly type: 'CanvasSeenEvent'; readonly slotId: string }
  | { readonly type: 'CoachingEvent'; readonly isOn: boolean }
  | { readonly type: 'SpeakingEvent'; readonly who: Speaker; readonly isBusy: boolean }
  /** The player is back from another page. */
  | { readonly type: 'ReturnedEvent' };

const lookAround = 800;

/** The canvases of one group as its members look at them, live. */
export class GroupHomeBloc extends Bloc<GroupHomeEvent, GroupHomeState> {
  private readonly playerId = service(OwnPlayer).playerId;
  /** Places that the row of canvases shall turn to. */
  readonly turns = new Subject<{ readonly index: number; readonly isSmooth: boolean }>();

  constructor(group: Group) {
    super({ group, added: new Set(), index: 0, isPreparing: false, isCoached: isCoachingDue() });
    this.resources.add(
      service(GroupPlayService)
        .slotsStream(group.id)
        .subscribe({
          next: (slots) => this.add({ type: 'SlotsChangedEvent', slots }),
          error: (error) => console.error('The canvases of a group cannot be followed', error),
        }),
    );
    this.resources.add(
      service(GroupsService)
        .groupStream(group.id)
        .subscribe({
          next: (latest) => latest && this.add({ type: 'GroupChangedEvent', group: latest }),
          error: (error) => console.error('A group cannot be followed', error),
        }),
    );
    this.resources.add(() => this.turns.complete());
  }

  protected handle(event: GroupHomeEvent): void | Promise<void> {
    const { state } = this;
    switch (event.type) {
      case 'GroupChangedEvent':
        return this.emit({ ...state, group: event.group });
      case 'SlotsChangedEvent':
        return this.take(event.slots);
      case 'PageTurnedEvent':
        if (event.index !== state.index) this.emit({ ...state, index: event.index });
        return;
      case 'PlaySlotEvent':
        return this.play(event.slot);
      case 'CanvasSeenEvent': {
        const added = new Set(state.added);
        added.delete(event.slotId);
        return this.emit({ ...state, added });
      }
      case 'CoachingEvent':
        if (!event.isOn) service(FtueProgressService).markFtueStepDone(FtueStep.groupSlotsFtue);
        return this.emit({ ...state, isCoached: event.isOn });
      case 'SpeakingEvent':
        if (event.isBusy) return this.emit({ ...state, speaker: event.who });
        if (state.speaker === event.who) this.emit({ ...state, speaker: undefined });
        return;
      case 'ReturnedEvent':
        return this.putInOrder();
    }
  }

  private take(slots: readonly GroupSlot[]): void {
    const { canvases: shown } = this.state;
    if (!shown) {
      const open = slots.filter(({ expired }) => !expired);
      const canvases = orderCanvases(open, this.playerId);
      this.emit({ ...this.state, canvases, index: Math.max(0, nextPlayable(canvases, this.playerId)) });
      return;
    }
    const canvases = followCanvases(shown, slots);
    const known = new Set(shown.map(({ id }) => id));
    const isNew = ({ id, drawCount }: GroupSlot) => !known.has(id) && drawCount === 0;
    const added = new Set([...this.state.added, ...canvases.filter(isNew).map(({ id }) => id)]);
    this.emit({ ...this.state, canvases, added });
    const bought = canvases.findIndex((slot) => isNew(slot) && slot.boughtBy === this.playerId);
    if (bought >= 0)
      this.resources.after(lookAround, () => this.turns.next({ index: bought, isSmooth: true }));
  }

  private async play(slot: GroupSlot): Promise<void> {
    if (this.state.isPreparing) return;
    if (this.state.isCoached) this.add({ type: 'CoachingEvent', isOn: false });
    this.emit({ ...this.state, isPreparing: true });
    try {
      await playCanvas(this.state.group, slot);
    } finally {
      this.emit({ ...this.state, isPreparing: false });
    }
  }

  /** What was in the middle stays there for a moment; then the row turns to what can be played next. */
  private putInOrder(): void {
    const { canvases, index } = this.state;
    if (!canvases) return;
    const ordered = orderCanvases(canvases, this.playerId);
    const current = canvases[index];
    // The place for a new canvas stays the last one.
    if (!current) {
      this.emit({ ...this.state, canvases: ordered });
      return;
    }
    const place = ordered.findIndex(({ id }) => id === current.id);
    this.emit({ ...this.state, canvases: ordered, index: place });
    this.turns.next({ index: place, isSmooth: false });
    this.resources.after(lookAround, () => {
      const next = nextPlayable(this.state.canvases ?? [], this.playerId);
      if (next >= 0 && next !== this.state.index) this.turns.next({ index: next, isSmooth: true });
    });
  }
}
