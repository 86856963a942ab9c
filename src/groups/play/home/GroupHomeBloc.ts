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
  /** Undefined until they are loaded. Keeps its order while the player looks at it. */
  readonly canvases?: readonly GroupSlot[];
  /** Ids of canvases that were added while the page was open. */
  readonly added: ReadonlySet<string>;
  /** Index of the canvas in the middle. The index after the last canvas is the place to buy a new one. */
  readonly index: number;
  readonly isPreparing: boolean;
  /** Explains each canvas to new players, until they have tapped one. */
  readonly isCoached: boolean;
  /** The part of the page that is showing news or a hint. The others wait. */
  readonly speaker?: Speaker | undefined;
}

export type Speaker = 'coach' | 'news' | 'goals';

export type GroupHomeEvent =
  | { readonly type: 'GroupChangedEvent'; readonly group: Group }
  | { readonly type: 'SlotsChangedEvent'; readonly slots: readonly GroupSlot[] }
  | { readonly type: 'PageTurnedEvent'; readonly index: number }
  | { readonly type: 'PlaySlotEvent'; readonly slot: GroupSlot }
  /** Sent when the animation of a new canvas has ended. */
  | { readonly type: 'CanvasSeenEvent'; readonly slotId: string }
  | { readonly type: 'CoachingEvent'; readonly isOn: boolean }
  | { readonly type: 'SpeakingEvent'; readonly who: Speaker; readonly isBusy: boolean }
  /** Sent when the player comes back from another page. */
  | { readonly type: 'ReturnedEvent' };

const scrollDelay = 800;

/** State of a group's home: its canvases, updated live. */
export class GroupHomeBloc extends Bloc<GroupHomeEvent, GroupHomeState> {
  private readonly playerId = service(OwnPlayer).playerId;
  /** Tells the row of canvases to scroll to an index. */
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
        return this.sortCanvases();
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
      this.resources.after(scrollDelay, () => this.turns.next({ index: bought, isSmooth: true }));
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

  /**
   * Sorts the canvases again. The one in the middle stays there for a moment; then the row scrolls to the next one to
   * play.
   */
  private sortCanvases(): void {
    const { canvases, index } = this.state;
    if (!canvases) return;
    const ordered = orderCanvases(canvases, this.playerId);
    const current = canvases[index];
    // The place to buy a canvas is in the middle and stays the last one.
    if (!current) {
      this.emit({ ...this.state, canvases: ordered });
      return;
    }
    const place = ordered.findIndex(({ id }) => id === current.id);
    this.emit({ ...this.state, canvases: ordered, index: place });
    this.turns.next({ index: place, isSmooth: false });
    this.resources.after(scrollDelay, () => {
      const next = nextPlayable(this.state.canvases ?? [], this.playerId);
      if (next >= 0 && next !== this.state.index) this.turns.next({ index: next, isSmooth: true });
    });
  }
}
