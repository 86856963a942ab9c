import { CoachBubble } from '../../ui/coach/CoachBubble';

interface BrushSizesBubbleProps {
  readonly className?: string;
}

/** Points at the pencil and tells new players about the brush sizes. */
export function BrushSizesBubble({ className }: BrushSizesBubbleProps) {
  return (
    <CoachBubble
      width={232}
      tip={{ side: 'down', at: 0.16 }}
      delay={1000}
      origin="bottom left"
      className={className}
    >
      We have 6 brush sizes for you. Pick the size of your choice
    </CoachBubble>
  );
}
