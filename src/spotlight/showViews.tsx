import { PlayerName } from '../profile/PlayerName';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import type { SpotlightEntry } from '../records/SpotlightEntry';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { SheetGrip } from '../ui/overlays/SheetGrip';
import { showSheet } from '../ui/overlays/showSheet';
import { picture } from '../ui/pictures/picture';
import { isReaction, reactionPicture } from '../ui/pictures/reactionPicture';
import { pluralize } from '../ui/text';
import styles from './showViews.module.css';

type Viewer = readonly [playerId: string, reaction: string | null];

/** Returns the viewers without the owner. */
export const otherViewers = ({ viewers }: SpotlightEntry, ownerId: string): readonly Viewer[] =>
  Object.entries(viewers).filter(([id]) => id !== ownerId);

/** Lists the viewers of a drawing with their reactions. Resolves when the list is closed. */
export function showViews(entry: SpotlightEntry): Promise<unknown> {
  const viewers = otherViewers(entry, service(OwnPlayer).playerId);
  return showSheet(<Views viewers={viewers} />, { barrier: 'rgb(0 0 0 / 0.6)' }).closed;
}

function Views({ viewers }: { readonly viewers: readonly Viewer[] }) {
  return (
    <section className={styles.sheet}>
      <SheetGrip />
      <h2>
        <img src={picture('groups/spotlight_views_icn')} alt="" />
        {viewers.length} {pluralize('view', viewers.length).toUpperCase()}
      </h2>
      <ul>
        {viewers.map(([playerId, reaction]) => (
          <li key={playerId}>
            <PlayerPhoto playerId={playerId} size={40} />
            <span data-one-line>
              <PlayerName playerId={playerId} />
            </span>
            {isReaction(reaction) && <img src={reactionPicture(reaction)} alt={reaction} />}
          </li>
        ))}
      </ul>
    </section>
  );
}
