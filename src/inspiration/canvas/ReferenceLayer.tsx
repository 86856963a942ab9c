import { useStrokesBelow } from '../../drawing/useStrokesBelow';
import { useBloc, useStream } from '../../state/useBloc';
import { CoachBubble } from '../../ui/coach/CoachBubble';
import { playSound } from '../../ui/playSound';
import type { Size } from '../../ui/units';
import type { DrawingInspiration } from '../DrawingInspiration';
import { ReferenceFrame } from './ReferenceFrame';
import { ReferenceImageView } from './ReferenceImageView';
import styles from './ReferenceLayer.module.css';
import { TraceControls } from './TraceControls';

interface ReferenceLayerProps extends Size {
  readonly inspiration: DrawingInspiration;
}

/** Everything that tracing shows over the board: the picture, its buttons and the owl's speech bubble. */
export function ReferenceLayer({ inspiration, width, height }: ReferenceLayerProps) {
  const { controller } = inspiration;
  const { mode } = useStream(controller.mode, controller.mode.value);
  const bubble = useBloc(inspiration, (state) => state.bubble);
  const frame = controller.placedImage;
  const remove = () => inspiration.add({ type: 'RemoveInspirationEvent' });
  const hideBubble = () => inspiration.add({ type: 'HideInspirationBubbleEvent' });
  const strokesBelow = useStrokesBelow(hideBubble);
  return (
    <>
      {frame instanceof ReferenceFrame && mode !== 'preview' && (
        <ReferenceImageView
          key={frame.asset.id}
          frame={frame}
          canvas={{ width, height }}
          isMovable={mode === 'position'}
          onRemove={remove}
        />
      )}
      {mode === 'trace' && (
        <TraceControls onPreview={() => inspiration.add({ type: 'ShowPreviewEvent' })} onRemove={remove} />
      )}
      {bubble && (
        <div className={styles.above} {...strokesBelow}>
          <CoachBubble
            key={bubble}
            width={220}
            tip={{ side: 'up', at: 0.86 }}
            origin="80% 0"
            className={styles.bubble}
            onHeard={() => {
              playSound('audio/button_sound.mp3');
              hideBubble();
            }}
          >
            {bubble}
          </CoachBubble>
        </div>
      )}
    </>
  );
}
