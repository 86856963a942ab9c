import type { TurnOutcome } from '../../../data/games/TurnOutcome';
import { isUp } from '../../../data/groups/canvasRules';
import { type Drawn, DrawRound, type DrawRoundDelegate } from '../../../drawing/DrawRound';
import { publishPicture } from '../../../drawing/publishPicture';
import { colorSuggestions } from '../../../drawScreen/colorSuggestions';
import { logDrawingStart } from '../../../drawScreen/drawingAnalytics';
import { settleGroupDrawing } from '../../../drawScreen/settleGroupDrawing';
import { type GroupDrawing, groupDrawingToMap, newGroupDrawing } from '../../../records/DrawingData';
import type { Group } from '../../../records/groups/Group';
import { drawingsMade } from '../../../records/PlayerRecord';
import type { Word } from '../../../records/Word';
import { AdService } from '../../../registry/contracts/AdService';
import { GroupPlayService, type TurnKey } from '../../../registry/contracts/GroupPlayService';
import { InAppNotificationService } from '../../../registry/contracts/InAppNotificationService';
import type { ProgressResult } from '../../../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { groupProperties } from '../../../services/groups/groupProperties';
import { drawingDraft } from '../../../services/turns/unsentDrawing';
import { MoveBackup } from '../../../turns/MoveBackup';
import { showToast } from '../../../ui/overlays/toasts';
import { CanvasTurn } from './CanvasTurn';

export type GroupDrawResult =
  | {
      readonly type: 'finish';
      readonly drawing: GroupDrawing;
      readonly picture: Promise<Uint8Array | undefined>;
      readonly progress?: ProgressResult;
    }
  /**
   * The turn had ended before the drawing was sent, so it was only added to the player's own drawings. `isWished` is
   * true if the player knew that and chose to save it.
   */
  | { readonly type: 'late'; readonly isWished: boolean };

const colorIntroTime = 2000;

/** The player draws on a group's canvas. */
export class GroupDraw implements DrawRoundDelegate<GroupDrawing, GroupDrawResult> {
  readonly backup;
  readonly round: DrawRound<GroupDrawing, GroupDrawResult>;
  readonly turn: CanvasTurn;
  private readonly drawingNumber = drawingsMade(service(OwnPlayer).currentPlayer) + 1;
  private picture = Promise.resolve<Uint8Array | undefined>(undefined);
  private isLate = false;
  private wasLost = false;
  /** True if the drawing is on the canvas although the response to the request was lost. */
  private isUp = false;
  private isArtistOut = false;

  constructor(
    private readonly group: Group,
    key: TurnKey,
    private readonly word: Word,
  ) {
    const { playerId } = service(OwnPlayer);
    const drawing = newGroupDrawing(key.groupId, key.slotId, key.turn, playerId, word);
    this.backup = new MoveBackup<Drawn<GroupDrawing>>(({ drawing, suggestedColors, ...facts }) => ({
      type: 'groupDrawing',
      drawingId: drawing.id,
      drawing: groupDrawingToMap({ ...drawing, turn: this.turn.key.turn }),
      place: groupProperties(group),
      facts: { ...facts, drawingNumber: this.drawingNumber, suggestedColors: [...suggestedColors] },
    }));
    this.turn = new CanvasTurn(group, key);
    this.round = new DrawRound(drawing, this, {
      ...colorSuggestions(word, this.drawingNumber, colorIntroTime),
      draft: drawingDraft({ group, turn: key }, word),
    });
    const { id } = this.round.controller.drawing;
    this.turn.changes.subscribe((state) => {
      if (state.type === 'leaving' && this.round.isOpen) this.round.add({ type: 'QuitDrawingEvent' });
      if (state.type === 'out') this.keepForArtist();
      if (state.type !== 'lost' || !isUp(state.slot, id)) return;
      this.isUp = true;
      this.round.add({ type: 'SendDrawingEvent' });
    });
    this.round.changes.subscribe(({ type }) => {
      if (type === 'saving') this.turn.rest();
      else if (type === 'saveFailed') this.turn.watch();
    });
  }

  begin(): void {
    logDrawingStart(groupProperties(this.group), this.word);
  }

  async store({ drawing }: Drawn<GroupDrawing>, signal: AbortSignal): Promise<TurnOutcome> {
    if (this.isUp) return 'stored';
    this.wasLost = this.turn.state.type === 'lost';
    const play = service(GroupPlayService);
    service(InAppNotificationService).clearPendingBanners();
    play.setSending(drawing.slotId, true);
    // Uploaded at once, since the others see the picture as soon as the drawing is on the canvas.
    this.picture = publishPicture(drawing);
    // Uses the current turn, since the player may have claimed the canvas again while drawing.
    const outcome = await play.hangDrawing({ ...drawing, turn: this.turn.key.turn }, signal);
    play.setSending(drawing.slotId, false);
    if (this.isUp || outcome === 'up') return 'stored';
    if (outcome !== 'late') return outcome;
    // The player took the drawing back, may have changed it, and learns on the board that the turn has ended.
    if (signal.aborted) return 'failed';
    this.isLate = true;
    return 'stored';
  }

  async settle({ drawing, ...facts }: Drawn<GroupDrawing>): Promise<GroupDrawResult> {
    if (this.isLate) {
      // The page leads home by itself in these cases, so a toast has to tell the player.
      if (this.isArtistOut || this.round.closed) {
        showToast('Your drawing is saved on your profile.', { isDone: true });
      }
      return { type: 'late', isWished: this.wasLost };
    }
    const { drawingNumber, picture } = this;
    const progress = settleGroupDrawing(groupProperties(this.group), drawing, { ...facts, drawingNumber });
    await service(AdService).showInterstitial('drawSend');
    return { type: 'finish', drawing, picture, ...(progress && { progress }) };
  }

  close(): void {
    service(InAppNotificationService).showPendingBanner();
    this.turn.close();
    this.round.close();
  }

  /** Saves the drawing of a player who isn't in the group any more among the player's own ones. */
  private keepForArtist(): void {
    this.isArtistOut = true;
    const isEmpty = !this.round.controller.hasDrawingStrokes;
    this.round.add({ type: isEmpty ? 'QuitDrawingEvent' : 'SendDrawingEvent' });
  }
}
