import ftuePacks from '../../assets/data/ftue_pack_config.json';
import groupPacks from '../../assets/data/group_pack_config.json';
import { fetchGameFile } from '../data/fetchGameFile';
import { settings } from '../settings';
import type { WordFile } from './WordDataService';
import { decryptText } from './wordCipher';

/** These small files are part of the code, since on a slow phone a request takes longer than their few bytes. */
const included: Partial<Record<WordFile, unknown>> = {
  ftue_pack_config: ftuePacks,
  group_pack_config: groupPacks,
};

const addresses = import.meta.glob<string>('../../assets/data/generated/*.data', {
  query: '?url',
  import: 'default',
  eager: true,
});

/** Reads a word file. Encrypted files are fetched from the server that serves the game. */
export async function readWordFile(file: WordFile): Promise<unknown> {
  if (file in included) return included[file];
  const address = addresses[`../../assets/data/generated/${file}.data`];
  if (!address) throw new Error(`${file} is not part of this build`);
  const text = fetchGameFile(address).then((response) => response.text());
  return JSON.parse(await decryptText(text, settings.wordData));
}
