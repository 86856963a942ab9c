import { filter, type Observable } from 'rxjs';
import type { PlayerPresence } from '../../registry/contracts/PlayerPresence';
import { Disposer } from '../../state/Disposer';
import type { PlayerRepository } from './PlayerRepository';

/** Tells other players whether this one is online. */
export class OwnPresence implements PlayerPresence {
  private readonly resources = new Disposer();
  private wantsOnline = true;

  constructor(
    private readonly repository: PlayerRepository,
    connected: Observable<boolean>,
  ) {
    this.resources.add(connected.pipe(filter(Boolean)).subscribe(() => void this.announce()));
  }

  close(): void {
    this.resources.dispose();
  }

  async setPresence(online: boolean): Promise<void> {
    this.wantsOnline = online;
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
