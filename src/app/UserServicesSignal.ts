import { BehaviorSubject, filter, firstValueFrom } from 'rxjs';
import type { UserServicesReady } from '../registry/contracts/UserServicesReady';

export class UserServicesSignal implements UserServicesReady {
  private readonly readyFor = new BehaviorSubject('');

  async whenReady(playerId: string): Promise<void> {
    await firstValueFrom(this.readyFor.pipe(filter((ready) => ready === playerId)));
  }

  /** Sets the player whose services are ready; "" if there is none. */
  set(playerId: string): void {
    this.readyFor.next(playerId);
  }
}
