import type { SoundName } from '../../records/soundNames';

const addresses = import.meta.glob<string>('../../../assets/audio/*.mp3', {
  eager: true,
  query: '?url',
  import: 'default',
});

export function soundAddress(sound: SoundName): string {
  const address = addresses[`../../../assets/${sound}`];
  if (!address) throw new Error(`${sound} is missing`);
  return address;
}
