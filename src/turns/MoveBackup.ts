import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { hasService, service } from '../registry/services';
import type { RoundBackup } from '../rounds/RoundDelegate';
import type { Release } from '../state/Disposer';
import { takeTabLock } from '../state/tabLocks';
import { finishPendingMoves } from './finishPendingMoves';
import { moveKey, type PendingMove, removePendingMove, savePendingMove } from './pendingMoves';

/** Keeps a move of a game on the phone until it is stored and paid for, and has it finished without the player. */
export class MoveBackup<Played> implements RoundBackup<Played> {
  private key = '';
  private isKept = false;
  private hold: Promise<Release | undefined> | undefined;

  constructor(
    private readonly playerId: string,
    private readonly moveOf: (played: Played) => PendingMove,
  ) {}

  keep(played: Played): void {
    const move = this.moveOf(played);
    this.key = moveKey(this.playerId, move);
    savePendingMove(this.key, move);
    this.isKept = true;
    this.hold ??= takeTabLock(this.key);
  }

  forget(): void {
    this.isKept = false;
    removePendingMove(this.key);
  }

  letGo(): void {
    void this.hold?.then((release) => {
      release?.();
      const isHere = hasService(OwnPlayer) && service(OwnPlayer).playerId === this.playerId;
      if (isHere && this.isKept) void finishPendingMoves().catch(console.error);
    });
    this.hold = undefined;
  }
}
