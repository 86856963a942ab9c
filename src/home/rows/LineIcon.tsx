/** A box with a lid. */
export const archiveIcon = 'M4 4.5h16v4H4zM5.5 8.5V20h13V8.5M10 12.5h4';
/** Two sliders. */
export const settingsIcon = 'M4 8h8.5M17.5 8H20M4 16h2.5M11.5 16H20M15 5.5v5M9 13.5v5';

/** An icon of lines on a square of 24 units, in the text's colour. */
export function LineIcon({ path }: { path: string }) {
  return (
    <svg
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth="2.6"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
    >
      <path d={path} />
    </svg>
  );
}
