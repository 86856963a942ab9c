import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { hasService, service } from '../registry/services';
import type { RoundBackup } from '../rounds/RoundDelegate';
import type { Release } from '../state/Disposer';
import { finishMoves } from './finishMoves';
import { forgetMove, holdMove, type KeptMove, keepMove, moveKey } from './keptMoves';

/** Keeps a move of a game on the phone until it is stored and paid for, and has it finished without the player. */
export class MoveKeeper<Played> implements RoundBackup<Played> {
  private key = '';
  private isKept = false;
  private hold: Promise<Release | undefined> | undefined;

  constructor(
    private readonly playerId: string,
    private readonly moveOf: (played: Played) => KeptMove,
  ) {}

  keep(played: Played): void {
    const move = this.moveOf(played);
    this.key = moveKey(this.playerId, move);
    keepMove(this.key, move);
    this.isKept = true;
    this.hold ??= holdMove(this.key);
  }

  forget(): void {
    this.isKept = false;
    forgetMove(this.key);
  }

  letGo(): void {
    void this.hold?.then((release) => {
      release?.();
      const isHere = hasService(OwnPlayer) && service(OwnPlayer).playerId === this.playerId;
      if (isHere && this.isKept) void finishMoves().catch(console.error);
    });
    this.hold = undefined;
  }
}
