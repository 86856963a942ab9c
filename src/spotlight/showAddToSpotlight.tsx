import { memo, useCallback, useState } from 'react';
import type { ListedDrawing } from '../data/drawings/ownDrawingsPage';
import { MoreDrawings } from '../profile/MoreDrawings';
import type { ProfileBloc } from '../profile/ProfileBloc';
import { useSpotlight } from '../profile/useSpotlight';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { SpotlightService } from '../registry/contracts/SpotlightService';
import { service } from '../registry/services';
import { useBloc } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { PopupCloseButton } from '../ui/buttons/PopupCloseButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { appNavigator } from '../ui/navigation/Navigator';
import { showSheet } from '../ui/overlays/showSheet';
import { showToast } from '../ui/overlays/toasts';
import { DrawingThumb } from '../ui/pictures/DrawingThumb';
import { picture } from '../ui/pictures/picture';
import { pluralize } from '../ui/text';
import styles from './showAddToSpotlight.module.css';

/** Lets the player choose drawings for Spotlight. */
export function showAddToSpotlight(profile: ProfileBloc): void {
  showSheet(<AddToSpotlight profile={profile} />, { barrier: 'var(--veil)', dismissible: false });
}

function AddToSpotlight({ profile }: { readonly profile: ProfileBloc }) {
  const spotlight = service(SpotlightService);
  const { playerId } = service(OwnPlayer);
  const { drawings, more } = useBloc(profile);
  const { entries } = useSpotlight(playerId);
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());
  /** Stay selected until they are stored, though `entries` has them at once. */
  const [sent, setSent] = useState<readonly ListedDrawing[]>();
  const isThere = (id: string) => entries.some(({ entry }) => entry.drawingId === id);
  const selected = sent ?? drawings.filter(({ id }) => chosen.has(id) && !isThere(id));

  const toggle = useCallback(
    (id: string) =>
      setChosen((before) => {
        const next = new Set(before);
        if (!next.delete(id)) next.add(id);
        return next;
      }),
    [],
  );
  const send = async () => {
    setSent(selected);
    const isAdded = await spotlight.addToSpotlight(selected);
    setSent(undefined);
    if (!isAdded) return showToast('Your drawings could not be added to Spotlight.');
    setChosen(new Set());
    void appNavigator.push('/spotLight', [playerId, selected.length, 'unknown', selected.length]);
  };
  return (
    <section className={styles.sheet}>
      <header className={styles.header}>
        <h2>Add to Spotlight</h2>
        <p role="status">
          {selected.length} {pluralize('Drawing', selected.length)} selected
        </p>
        <PopupCloseButton className={styles.close} />
      </header>
      <div className={styles.scroller}>
        <div className={styles.grid}>
          {drawings.map((drawing) => (
            <Tile
              key={drawing.id}
              drawing={drawing}
              state={selected.includes(drawing) ? 'chosen' : isThere(drawing.id) ? 'there' : 'free'}
              onToggle={toggle}
            />
          ))}
        </div>
        <MoreDrawings bloc={profile} />
        {drawings.length === 0 && more === 'none' && (
          <p className={styles.none}>
            <img src={picture('pencilo')} alt="" />
            You don't have any drawings yet!
          </p>
        )}
      </div>
      {selected.length > 0 && (
        <div className={styles.send}>
          <DepthButton
            label="SEND"
            width={300}
            height={46}
            fontSize={22}
            disabled={sent !== undefined}
            onTap={send}
          />
        </div>
      )}
    </section>
  );
}

interface TileProps {
  readonly drawing: ListedDrawing;
  /** 'there' if the drawing is in Spotlight already. */
  readonly state: 'free' | 'chosen' | 'there';
  readonly onToggle: (id: string) => void;
}

/** Memoized, since there may be hundreds: only the tapped one renders again. */
const Tile = memo(({ drawing: { id, word }, state, onToggle }: TileProps) => (
  <SoundButton
    label={state === 'there' ? `${word}, in Spotlight already` : word}
    className={styles.tile}
    pressed={state === 'chosen'}
    disabled={state === 'there'}
    onTap={() => onToggle(id)}
  >
    <DrawingThumb drawingKey={id} />
    <i>{state !== 'free' && <img src={picture('groups/group_add_tick_icn')} alt="" />}</i>
  </SoundButton>
));
