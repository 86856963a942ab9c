const paths = { right: 'm9 5 7 7-7 7', down: 'm5 9 7 7 7-7' };

/** An arrow that shows that there is more to the right or below. The parent sets size and colour. */
export function Chevron({ to = 'right', className }: { to?: keyof typeof paths; className?: string }) {
  return (
    <svg className={className} viewBox="0 0 24 24" aria-hidden>
      <path d={paths[to]} />
    </svg>
  );
}
