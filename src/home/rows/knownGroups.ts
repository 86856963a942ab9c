import { integer, isoTime, listOf, nullable, oneOf, type RecordOf, shape, text } from '../../records/shape';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';

/** What a group's row says. */
const knownGroup = shape({
  id: text,
  name: text,
  currentStreak: integer,
  list: oneOf(['yours', 'theirs', 'archived']),
  time: isoTime,
  text,
  /** Set for an invitation. */
  inviterId: nullable(text),
});
export type KnownGroup = RecordOf<typeof knownGroup>;

const stored = shape({ groups: listOf(knownGroup) });

/** The groups of a list as this phone showed them last. */
export function knownGroups(name: string) {
  const preferences = service(PreferenceStore);
  const key = `${service(OwnPlayer).playerId}:home:${name}`;
  return {
    read(): readonly KnownGroup[] {
      try {
        return stored.read(JSON.parse(preferences.readPreferenceString(key) ?? '{"groups":[]}')).groups;
      } catch {
        return [];
      }
    },
    write(groups: readonly KnownGroup[]): void {
      const json = JSON.stringify(stored.write({ groups }));
      if (json !== preferences.readPreferenceString(key)) void preferences.setStringPreference(key, json);
    },
  };
}
