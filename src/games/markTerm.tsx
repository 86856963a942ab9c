import type { ReactNode } from 'react';

const likeAName = (text: string) => (text[0]?.toUpperCase() ?? '') + text.slice(1).toLowerCase();

/** A found name with the searched text set apart; nothing of the name gets lost. */
export function markTerm(name: string, term: string): ReactNode {
  if (!term || name.toLowerCase() === term.toLowerCase()) return <b>{name}</b>;
  const pieces = name
    .split(term)
    .flatMap((piece, index) => [
      ...(index > 0 ? [{ text: term, marked: true }] : []),
      ...(piece ? [{ text: piece, marked: false }] : []),
    ]);
  return pieces.map(({ text, marked }, index) => {
    const shown = index === 0 && text.length > 1 ? likeAName(text) : text;
    // biome-ignore lint/suspicious/noArrayIndexKey: pieces have nothing else
    return marked ? <b key={index}>{shown}</b> : <span key={index}>{shown}</span>;
  });
}
