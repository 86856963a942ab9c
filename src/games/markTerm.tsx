import type { ReactNode } from 'react';

/** A found name with the searched text set apart, whatever its capitals. */
export function markTerm(name: string, term: string): ReactNode {
  const found = name.toLowerCase();
  const searched = term.toLowerCase();
  const pieces: ReactNode[] = [];
  let start = 0;
  // Some letters change their length with their case; such a name stays unmarked.
  for (let at = searched && found.length === name.length ? found.indexOf(searched) : -1; at >= 0; ) {
    pieces.push(name.slice(start, at), <b key={at}>{name.slice(at, at + searched.length)}</b>);
    start = at + searched.length;
    at = found.indexOf(searched, start);
  }
  return [...pieces, name.slice(start)];
}
