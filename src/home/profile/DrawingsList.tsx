import { memo } from 'react';
import type { ListedDrawing } from '../../data/drawings/ownDrawingsPage';
import { MoreDrawings } from '../../profile/MoreDrawings';
import type { ProfileBloc } from '../../profile/ProfileBloc';
import { showDrawing } from '../../sharing/showDrawing';
import { useBloc } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { DrawingThumb } from '../../ui/pictures/DrawingThumb';
import { GamesEmptyState } from '../GamesEmptyState';
import styles from './lists.module.css';

/** The player's drawings, newest first. */
export function DrawingsList({ bloc }: { readonly bloc: ProfileBloc }) {
  const { drawings, more } = useBloc(bloc);
  if (drawings.length === 0 && more === 'none') {
    return <GamesEmptyState text="You don't have any drawings yet!" />;
  }
  return (
    <>
      <div className={styles.drawings}>
        {drawings.map((drawing) => (
          <Tile key={drawing.id} drawing={drawing} />
        ))}
      </div>
      <MoreDrawings bloc={bloc} />
    </>
  );
}

/** Memoized, since hundreds of drawings must not render again whenever more are loaded. */
const Tile = memo(({ drawing: { id, word } }: { readonly drawing: ListedDrawing }) => (
  <SoundButton label={word} onTap={() => showDrawing(id)}>
    <DrawingThumb drawingKey={id} />
  </SoundButton>
));
