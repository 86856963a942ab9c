const paths = { right: 'm9 5 7 7-7 7', down: 'm5 9 7 7 7-7' };

/** Says that there is more to the right, or below. The place gives it size and color. */
export function Chevron({ to = 'right', className }: { to?: keyof typeof paths; className?: string }) {
  return (
    <svg className={className} viewBox="0 0 24 24" aria-hidden>
      <path d={paths[to]} />
    </svg>
  );
}
