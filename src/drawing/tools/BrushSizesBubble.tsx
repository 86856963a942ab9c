import { CoachBubble } from '../../ui/coach/CoachBubble';

interface BrushSizesBubbleProps {
  /** Milliseconds. */
  readonly delay: number;
  readonly className?: string;
}

/** Tells newcomers about the row of sizes; it points down to the pencil. */
export function BrushSizesBubble({ delay, className }: BrushSizesBubbleProps) {
  return (
    <CoachBubble
      image="ftue_bubble_4"
      width={232}
      height={117}
      textPlace={-0.4}
      delay={delay}
      origin="bottom left"
      className={className}
    >
      We have 6 brush sizes
      <br />
      for you. Pick the size of
      <br />
      your choice
    </CoachBubble>
  );
}
