import { fetchGameFile } from './fetchGameFile';

const addresses = import.meta.glob<string>('../../assets/data/{colors,shop_packs,progression_config}.json', {
  query: '?url',
  import: 'default',
  eager: true,
});

export type DataFile = 'colors' | 'shop_packs' | 'progression_config';
/** Returns the content of a data file of the game; fails when it can't be had now. */
export type ReadDataFile = (file: DataFile) => Promise<unknown>;

/** Reads a file from where the game itself came from. */
export const readDataFile: ReadDataFile = async (file) => {
  const address = addresses[`../../assets/data/${file}.json`];
  if (!address) throw new Error(`${file} is not part of this build`);
  const response = await fetchGameFile(address);
  return response.json();
};
