/**
 * Joins all frames of a sequence side by side in one picture: browsers keep a small document for every SVG that they
 * show, and a celebration of forty of them stutters.
 */
export function filmStrip(frames: readonly string[]): string {
  const [, width, height] = /<svg[^>]* width="([\d.]+)" height="([\d.]+)"/.exec(frames[0] ?? '')!;
  const placed = frames.map((frame, index) =>
    frame
      .replace(/^<svg xmlns="[^"]+"/, `<svg x="${index * Number(width)}"`)
      // Ids must be unique in the whole strip.
      .replace(/( id="|url\(#|href="#)/g, `$1f${index}`),
  );
  const whole = Number(width) * frames.length;
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${whole}" height="${height}"` +
    ` viewBox="0 0 ${whole} ${height}" preserveAspectRatio="none">${placed.join('')}</svg>`
  );
}
