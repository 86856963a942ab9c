/** A player controlled by the backend. Name and title make clear that it is a robot. */
export interface Robot {
  readonly id: string;
  /** The unique name in lower case. */
  readonly name: string;
  readonly displayName: string;
  readonly level: number;
  readonly badge: string;
}

const prefix = 'house-';
export const robotTitle = 'Robot';

const player = (displayName: string, level: number, badge: string): Robot => {
  const name = displayName.toLowerCase().replace(' ', '');
  return { id: prefix + name, name, displayName, level, badge };
};

export const robotList: readonly Robot[] = [
  player('Doodle Bot', 4, 'bdgDoodler'),
  player('Inky Bot', 7, 'bdgScribbler'),
  player('Crayon Bot', 2, 'bdgNewbie'),
  player('Pixel Bot', 11, 'bdgSketcher'),
  player('Wobble Bot', 5, 'bdgDoodler'),
  player('Noodle Bot', 9, 'bdgScribbler'),
];

/** True for the id of a robot, and of a group that robots have opened. */
export const isRobot = (id: string): boolean => id.startsWith(prefix);
