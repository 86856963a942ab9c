import { Entrance, type EntranceProps } from './Entrance';
import { moves } from './moves';

/** Times in milliseconds. */
export function FadeInOnShow(props: EntranceProps & { duration: number; delay: number }) {
  return <Entrance move={moves.fade} {...props} />;
}
