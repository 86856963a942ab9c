import { filter, type Observable } from 'rxjs';
import { Timestamp } from '../../backend/Timestamp';
import type { PlayerPresence } from '../../registry/contracts/PlayerPresence';
import { Disposer } from '../../state/Disposer';
import type { PlayerRepository } from './PlayerRepository';

/** Tells the others whether the player is here; what the backend answers keeps the server's time. */
export class OwnPresence implements PlayerPresence {
  private readonly resources = new Disposer();
  private wantsOnline = true;
  private serverAhead = 0;
  /** Only what answers this phone tells the time: the node may hold one of yesterday. */
  private awaitsAnswer = false;

  constructor(
    private readonly repository: PlayerRepository,
    connected: Observable<boolean>,
  ) {
    this.resources.add(connected.pipe(filter(Boolean)).subscribe(() => void this.announce()));
    this.resources.add(
      repository.watchServerTime((milliseconds) => {
        if (!this.awaitsAnswer) return;
        this.awaitsAnswer = false;
        this.serverAhead = milliseconds - Date.now();
      }),
    );
  }

  close(): void {
    this.resources.dispose();
  }

  serverNow(): Timestamp {
    return Timestamp.fromMillis(Date.now() + this.serverAhead);
  }

  async setPresence(online: boolean): Promise<void> {
    this.wantsOnline = online;
    this.awaitsAnswer = true;
    await this.repository.setPresence(online ? 'online' : 'offline');
  }

  private async announce(): Promise<void> {
    try {
      await this.repository.armOfflineUpdate();
      if (!this.resources.disposed) await this.setPresence(this.wantsOnline);
    } catch (error) {
      console.warn('The presence cannot be announced', error);
    }
  }
}
