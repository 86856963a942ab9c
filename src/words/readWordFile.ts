import { settings } from '../settings';
import type { WordFile } from './WordDataService';
import { decipherText } from './wordCipher';

const addresses = import.meta.glob<string>(
  ['../../assets/data/{ftue,group}_pack_config.json', '../../assets/data/generated/*.data'],
  { query: '?url', import: 'default', eager: true },
);

/** Reads a file from where the game itself came from. */
export async function readWordFile(file: WordFile): Promise<unknown> {
  const found = Object.entries(addresses).find(([path]) => path.includes(`/${file}.`));
  if (!found) throw new Error(`${file} is not part of this build`);
  const [path, address] = found;
  const response = await fetch(address);
  if (!response.ok) throw new Error(`${file} could not be fetched: ${response.status}`);
  const text = await response.text();
  return JSON.parse(path.endsWith('.data') ? await decipherText(text, settings.wordData) : text);
}
