import { useBloc } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { LoadMoreTrigger } from '../ui/frame/LoadMoreTrigger';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import styles from './MoreDrawings.module.css';
import type { ProfileBloc } from './ProfileBloc';

/** Placed below the player's drawings. Loads the next ones before the player reaches the end. */
export function MoreDrawings({ bloc }: { readonly bloc: ProfileBloc }) {
  const { drawings, more } = useBloc(bloc);
  const load = () => bloc.add({ type: 'LoadMoreProfileDrawings' });
  if (more === 'none') return null;
  if (more === 'maybe') return <LoadMoreTrigger key={drawings.length} onReach={load} />;
  return (
    <div className={styles.more}>
      {more === 'loading' ? (
        <LoadingSpinner />
      ) : (
        <>
          <p role="alert">Your drawings could not be loaded.</p>
          <DepthButton label="Try Again" width={160} onTap={load} />
        </>
      )}
    </div>
  );
}
