import { type ReactNode, useRef } from 'react';
import { ClearButton } from '../../ui/buttons/ClearButton';
import { PageHeader } from '../../ui/frame/PageHeader';
import { useBackHandler } from '../../ui/navigation/pageHooks';
import { useCover } from '../../ui/overlays/useCover';
import list from './list.module.css';
import styles from './SearchOverlay.module.css';

interface SearchOverlayProps {
  readonly title: string;
  readonly placeholder: string;
  readonly text: string;
  readonly onText: (text: string) => void;
  readonly onClose: () => void;
  /** The search results. */
  readonly children: ReactNode;
}

/** A search that slides over a page. Back closes only the search. */
export function SearchOverlay({ title, placeholder, text, onText, onClose, children }: SearchOverlayProps) {
  const overlay = useCover<HTMLDivElement>();
  const field = useRef<HTMLInputElement>(null);
  useBackHandler(() => {
    onClose();
    return true;
  });
  return (
    <div ref={overlay} className={styles.overlay} role="dialog" aria-label={title} tabIndex={-1}>
      <PageHeader title={title} onBack={onClose} />
      <div className={styles.column}>
        <SearchBox>
          <input
            ref={field}
            // biome-ignore lint/a11y/noAutofocus: it was opened to type
            autoFocus
            type="search"
            placeholder={placeholder}
            aria-label={placeholder}
            autoComplete="off"
            autoCorrect="off"
            spellCheck={false}
            enterKeyHint="search"
            value={text}
            onChange={(event) => onText(event.target.value)}
          />
          {text && <ClearButton field={field} onClear={() => onText('')} />}
        </SearchBox>
        <h2 className={list.section}>Search Result</h2>
        <div
          className={styles.results}
          onScroll={() => (document.activeElement as HTMLElement | null)?.blur()}
        >
          {children}
        </div>
      </div>
    </div>
  );
}

/** A white box with a search icon. */
export function SearchBox({ children }: { children: ReactNode }) {
  return (
    <div className={styles.box}>
      <svg viewBox="0 0 24 24" aria-hidden>
        <circle cx="10.5" cy="10.5" r="6.5" />
        <path d="M15.5 15.5 20 20" />
      </svg>
      {children}
    </div>
  );
}

export function NothingFound({ text = 'No Results Found!' }: { readonly text?: string }) {
  return <p className={styles.nothing}>{text}</p>;
}
