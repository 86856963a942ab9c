import { BehaviorSubject, filter, firstValueFrom } from 'rxjs';
import type { UserServicesReady } from '../registry/contracts/UserServicesReady';

export class UserServicesSignal implements UserServicesReady {
  private readonly readyFor = new BehaviorSubject('');

  async whenReady(playerId: string): Promise<void> {
    await firstValueFrom(this.readyFor.pipe(filter((ready) => ready === playerId)));
  }

  /** The services of this player are ready; "" for nobody's. */
  set(playerId: string): void {
    this.readyFor.next(playerId);
  }
}
