interface Version {
  readonly numbers: readonly [number, number, number];
  readonly preRelease: string;
}

const form = /^(\d+)(?:\.(\d+))?(?:\.(\d+))?(?:\.\d+)*(?:-([0-9A-Za-z.-]+))?(?:\+[0-9A-Za-z.-]+)?$/;

export function parseVersion(text: string): Version {
  const parts = form.exec(text.trim());
  if (!parts) throw new Error(`"${text}" is not a version`);
  return {
    numbers: [Number(parts[1]), Number(parts[2] ?? 0), Number(parts[3] ?? 0)],
    preRelease: parts[4] ?? '',
  };
}

/** Returns true if version `a` is older than `b`. A pre-release is older than its release. */
export function isVersionBelow(a: string, b: string): boolean {
  const [first, second] = [parseVersion(a), parseVersion(b)];
  for (const index of [0, 1, 2] as const) {
    if (first.numbers[index] !== second.numbers[index]) return first.numbers[index] < second.numbers[index];
  }
  if (first.preRelease === second.preRelease) return false;
  if (!first.preRelease || !second.preRelease) return first.preRelease !== '';
  return comparePreReleases(first.preRelease.split('.'), second.preRelease.split('.')) < 0;
}

function comparePreReleases(first: readonly string[], second: readonly string[]): number {
  for (let index = 0; index < Math.min(first.length, second.length); index++) {
    const [a, b] = [first[index] as string, second[index] as string];
    if (a === b) continue;
    const [aIsNumber, bIsNumber] = [/^\d+$/.test(a), /^\d+$/.test(b)];
    if (aIsNumber && bIsNumber) return Number(a) - Number(b);
    if (aIsNumber !== bIsNumber) return aIsNumber ? -1 : 1;
    return a < b ? -1 : 1;
  }
  return first.length - second.length;
}
