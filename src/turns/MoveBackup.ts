import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { hasService, service } from '../registry/services';
import type { RoundBackup } from '../rounds/RoundDelegate';
import type { Release } from '../state/Disposer';
import { takeTabLock } from '../state/tabLocks';
import { finishPendingMoves } from './finishPendingMoves';
import { moveKey, type PendingMove, removePendingMove, savePendingMove } from './pendingMoves';

/** Saves a move on the phone until it is stored and paid for. If the player leaves earlier, it is sent in the background. */
export class MoveBackup<Played> implements RoundBackup<Played> {
  private key = '';
  private isSaved = false;
  private hold: Promise<Release | undefined> | undefined;
  private readonly playerId = service(OwnPlayer).playerId;

  constructor(private readonly moveOf: (played: Played) => PendingMove) {}

  save(played: Played): void {
    const move = this.moveOf(played);
    this.key = moveKey(this.playerId, move);
    savePendingMove(this.key, move);
    this.isSaved = true;
    this.hold ??= takeTabLock(this.key);
  }

  remove(): void {
    this.isSaved = false;
    removePendingMove(this.key);
  }

  sendInBackground(): void {
    void this.hold?.then((release) => {
      release?.();
      const isHere = hasService(OwnPlayer) && service(OwnPlayer).playerId === this.playerId;
      if (isHere && this.isSaved) void finishPendingMoves().catch(console.error);
    });
    this.hold = undefined;
  }
}
