import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { hasService, service } from '../registry/services';
import type { RoundBackup } from '../rounds/RoundDelegate';
import type { Release } from '../state/Disposer';
import { takeTabLock } from '../state/tabLocks';
import { finishPendingMoves } from './finishPendingMoves';
import { moveKey, type PendingMove, removePendingMove, savePendingMove } from './pendingMoves';

/** Saves a move on the phone until it is stored and paid for. If the player leaves earlier, it is sent in the background. */
export class MoveBackup<Played, Move extends PendingMove = PendingMove> implements RoundBackup<Played> {
  private key = '';
  private facts: Partial<Move> = {};
  private isSaved = false;
  private hold: Promise<Release | undefined> | undefined;
  private readonly playerId = service(OwnPlayer).playerId;

  constructor(private readonly moveOf: (played: Played) => Move) {}

  /**
   * `facts` are details learned while the move was being sent. They are saved with it and stay for the next attempt.
   */
  save(played: Played, facts: Partial<Move> = this.facts): void {
    this.facts = facts;
    const move = { ...this.moveOf(played), ...facts };
    this.key = moveKey(this.playerId, move);
    savePendingMove(this.key, move);
    this.isSaved = true;
    this.hold ??= takeTabLock(this.key);
  }

  remove(): void {
    this.isSaved = false;
    this.facts = {};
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
