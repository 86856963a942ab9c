import type { FieldChanges } from '../../backend/FieldChanges';
import type { StoredOf } from '../../records/collections';
import type { GameData } from '../../records/GameData';

const ifChanged = <Value>(from: Value | undefined, to: Value) => (to === from ? undefined : to);

/** Returns only the fields that a move has changed, so that other changes to the document aren't overwritten. */
export function gameChanges(before: GameData, after: GameData): FieldChanges<StoredOf<'games_v1'>> {
  const canvases = Object.entries(after.canvasData).flatMap(([playerId, canvas]) => {
    const old = before.canvasData[playerId];
    if (canvas === old) return [];
    const canvasState = ifChanged(old?.state, canvas.state);
    const drawingKey = ifChanged(old?.currentDrawingKey, canvas.currentDrawingKey);
    return [[playerId, { canvasState, drawingKey, updatedAt: canvas.updatedAt }] as const];
  });
  return {
    canvasData: Object.fromEntries(canvases),
    currentStreak: ifChanged(before.streak, after.streak),
    maxStreak: ifChanged(before.maxStreak, after.maxStreak),
    turn: ifChanged(before.turn, after.turn),
    updatedAt: ifChanged(before.updatedAt, after.updatedAt),
  };
}
