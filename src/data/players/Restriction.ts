import { distinctUntilChanged, type Observable, ReplaySubject } from 'rxjs';
import { nowMillis } from '../../backend/clock';
import type { Timestamp } from '../../backend/Timestamp';
import type { PlayerRecord } from '../../records/PlayerRecord';
import type { PlayerRestriction } from '../../registry/contracts/PlayerRestriction';
import { Disposer } from '../../state/Disposer';
import { minute } from '../../state/durations';

/** Tells whether the player is barred from meeting new players. The restriction expires by itself. */
export class Restriction implements PlayerRestriction {
  private readonly resources = new Disposer();
  private readonly latest = new ReplaySubject<boolean>(1);
  private till: Timestamp | undefined;
  private stopWaiting = () => {};

  readonly restrictions: Observable<boolean> = this.latest.pipe(distinctUntilChanged());
  isRestricted = false;

  constructor(ownPlayers: Observable<PlayerRecord>) {
    this.resources.add(ownPlayers.subscribe(({ user }) => this.setEnd(user.restrictTill)));
  }

  close(): void {
    this.resources.dispose();
    this.latest.complete();
  }

  /** Without a time, the restriction stays as it is. */
  private setEnd(till: Timestamp | undefined): void {
    if (!till) this.tell(this.isRestricted);
    else if (!till.equals(this.till)) {
      this.till = till;
      this.check(till);
    }
  }

  private check(till: Timestamp): void {
    this.stopWaiting();
    const left = till.toMillis() - nowMillis();
    this.tell(left >= 0);
    if (left < 0) return;
    // Checked every minute, since a timer stands still while the phone sleeps.
    this.stopWaiting = this.resources.after(Math.min(left + 1, minute), () => this.check(till));
  }

  private tell(isRestricted: boolean): void {
    this.isRestricted = isRestricted;
    this.latest.next(isRestricted);
  }
}
