import type { Backend } from '../../backend/Backend';
import type { RoomName, Rooms } from '../../registry/contracts/Rooms';
import type { Registry } from '../../registry/Registry';
import { Disposer } from '../../state/Disposer';

export interface RoomContext {
  /** The player's own, where the room's services are registered. */
  readonly scope: Registry;
  readonly playerId: string;
  readonly backend: Backend;
}

type RoomModule = { readonly registerRoom: (context: RoomContext) => void };

/** One entry a room. */
const modules: Readonly<Record<RoomName, () => Promise<RoomModule>>> = {
  events: () => import('./events'),
  groups: () => import('./groups'),
};

export class PlayerRooms implements Rooms {
  private readonly resources = new Disposer();
  private readonly opened = new Map<RoomName, Promise<void>>();

  constructor(private readonly context: RoomContext) {}

  open(room: RoomName): Promise<void> {
    const known = this.opened.get(room);
    if (known) return known;
    const opening = this.register(room);
    this.opened.set(room, opening);
    opening.catch(() => this.opened.delete(room));
    return opening;
  }

  close(): void {
    this.resources.dispose();
  }

  private async register(room: RoomName): Promise<void> {
    const { registerRoom } = await modules[room]();
    // The player may have signed out meanwhile.
    if (!this.resources.disposed) registerRoom(this.context);
  }
}
