/** A box with a lid. */
export const archiveIcon = 'M4 4.5h16v4H4zM5.5 8.5V20h13V8.5M10 12.5h4';
/** A bin. */
export const deleteIcon = 'M4 6.5h16M9 6.5V4h6v2.5M6 6.5 7 20h10l1-13.5M10.2 10.5v5.5M13.8 10.5v5.5';

/** An icon of lines on a square of 24, in the color of the text beside it. */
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
