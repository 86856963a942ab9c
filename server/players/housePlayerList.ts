/** Players that the backend plays itself. Their names and titles say so. */
export interface HousePlayer {
  readonly id: string;
  /** The unique name in lower case. */
  readonly name: string;
  readonly displayName: string;
  readonly level: number;
  readonly badge: string;
}

const prefix = 'house-';
export const housePlayerTitle = 'Robot';

const player = (displayName: string, level: number, badge: string): HousePlayer => {
  const name = displayName.toLowerCase().replace(' ', '');
  return { id: prefix + name, name, displayName, level, badge };
};

export const housePlayerList: readonly HousePlayer[] = [
  player('Doodle Bot', 4, 'bdgDoodler'),
  player('Inky Bot', 7, 'bdgScribbler'),
  player('Crayon Bot', 2, 'bdgNewbie'),
  player('Pixel Bot', 11, 'bdgSketcher'),
  player('Wobble Bot', 5, 'bdgDoodler'),
  player('Noodle Bot', 9, 'bdgScribbler'),
];

export const isHousePlayer = (playerId: string): boolean => playerId.startsWith(prefix);
