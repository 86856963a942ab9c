import { serviceKey } from '../Registry';

/** Parts of the game that many players open late or never. */
export type RoomName = 'events' | 'groups';

/** The services of a room are loaded and registered for the player when it is first entered. */
export interface Rooms {
  /** Fails when the line does; opening it again tries again. */
  open(room: RoomName): Promise<void>;
}
export const Rooms = serviceKey<Rooms>('Rooms');
