import type { ReactNode } from 'react';

/** Highlights the searched text in a found name, ignoring case. */
export function markTerm(text: string, term: string): ReactNode {
  // An accent may have been typed as a character of its own.
  const name = text.normalize();
  const found = name.toLowerCase();
  const searched = term.normalize().toLowerCase();
  const pieces: ReactNode[] = [];
  let start = 0;
  // In some languages the length changes with the case. Such a name isn't highlighted.
  for (let at = searched && found.length === name.length ? found.indexOf(searched) : -1; at >= 0; ) {
    pieces.push(name.slice(start, at), <b key={at}>{name.slice(at, at + searched.length)}</b>);
    start = at + searched.length;
    at = found.indexOf(searched, start);
  }
  return [...pieces, name.slice(start)];
}
