import ftuePacks from '../../assets/data/ftue_pack_config.json';
import groupPacks from '../../assets/data/group_pack_config.json';
import { fetchGameFile } from '../data/fetchGameFile';
import { settings } from '../settings';
import type { WordFile } from './WordDataService';
import { decryptText } from './wordCipher';

/** The small plain files come with the code: each request costs a slow phone more than their bytes. */
const included: Partial<Record<WordFile, unknown>> = {
  ftue_pack_config: ftuePacks,
  group_pack_config: groupPacks,
};

const addresses = import.meta.glob<string>('../../assets/data/generated/*.data', {
  query: '?url',
  import: 'default',
  eager: true,
});

/** Reads a file of the game's words; the enciphered ones come from where the game itself came from. */
export async function readWordFile(file: WordFile): Promise<unknown> {
  if (file in included) return included[file];
  const address = addresses[`../../assets/data/generated/${file}.data`];
  if (!address) throw new Error(`${file} is not part of this build`);
  const text = fetchGameFile(address).then((response) => response.text());
  return JSON.parse(await decryptText(text, settings.wordData));
}
