import { pickOne } from '../../random';
import type { PreferenceStore } from '../../registry/contracts/PreferenceStore';

const own = 0xff34aaff;
const palette = [0xffdf437d, 0xff5ce7c8, 0xfff4c74c, 0xffd65749, 0xffa9ed64, 0xff815eff, 0xffff9651];

/** Gives each member a colour in the chat and saves it on this phone, so that it stays the same. */
export class MemberColors {
  private readonly colors: Map<string, number>;

  constructor(
    private readonly preferences: Pick<PreferenceStore, 'readPreferenceString' | 'setStringPreference'>,
    private readonly groupId: string,
    private readonly playerId: string,
  ) {
    this.colors = new Map(readColors(preferences.readPreferenceString(this.key)));
  }

  of(playerId: string): string {
    return `#${(this.numberOf(playerId) & 0xffffff).toString(16).padStart(6, '0')}`;
  }

  private numberOf(playerId: string): number {
    if (playerId === this.playerId || playerId === '') return own;
    const known = this.colors.get(playerId);
    if (known !== undefined) return known;
    const used = [...this.colors.values()];
    const uses = palette.map((color) => used.filter((other) => other === color).length);
    const least = palette.filter((_, index) => uses[index] === Math.min(...uses));
    const color = pickOne(Math.random, least)!;
    this.colors.set(playerId, color);
    void this.preferences.setStringPreference(this.key, JSON.stringify(Object.fromEntries(this.colors)));
    return color;
  }

  private get key(): string {
    return `${this.groupId}:chatPlayerColorKey`;
  }
}

function readColors(text = '{}'): [string, number][] {
  try {
    return Object.entries(JSON.parse(text)).filter((entry): entry is [string, number] =>
      Number.isInteger(entry[1]),
    );
  } catch {
    return [];
  }
}
