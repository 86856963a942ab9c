import type { FieldChange, WriteValue } from '../../backend/Documents';
import type { CanvasData } from '../../records/CanvasData';
import type { GameData } from '../../records/GameData';

/** The fields of a game's document that a move changes; everything else in the document stays as it is. */
export function gameChanges(before: GameData, after: GameData): FieldChange[] {
  const changes: FieldChange[] = [];
  const change = <Value extends WriteValue | undefined>(path: string[], from: Value, to: Value) => {
    if (from !== to && to !== undefined) changes.push([path, to]);
  };
  for (const [playerId, canvas] of Object.entries(after.canvasData)) {
    const old: CanvasData | undefined = before.canvasData[playerId];
    if (canvas === old) continue;
    const path = ['canvasData', playerId];
    change([...path, 'canvasState'], old?.state, canvas.state);
    change([...path, 'drawingKey'], old?.currentDrawingKey, canvas.currentDrawingKey);
    changes.push([[...path, 'updatedAt'], canvas.updatedAt]);
  }
  change(['currentStreak'], before.streak, after.streak);
  change(['maxStreak'], before.maxStreak, after.maxStreak);
  change(['turn'], before.turn, after.turn);
  change(['updatedAt'], before.updatedAt, after.updatedAt);
  return changes;
}
