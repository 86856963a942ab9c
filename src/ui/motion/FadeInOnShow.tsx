import { Entrance, type EntranceProps } from './Entrance';
import { motions } from './motions';

/** Times are in milliseconds. */
export function FadeInOnShow(props: EntranceProps & { duration: number; delay: number }) {
  return <Entrance motion={motions.fade} {...props} />;
}
