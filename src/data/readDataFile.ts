import { fetchGameFile } from './fetchGameFile';

const addresses = import.meta.glob<string>('../../assets/data/{colors,shop_packs,progression_config}.json', {
  query: '?url',
  import: 'default',
  eager: true,
});

export type DataFile = 'colors' | 'shop_packs' | 'progression_config';
/** Returns the parsed content of one of the game's data files. */
export type ReadDataFile = (file: DataFile) => Promise<unknown>;

/** Reads the file from the server that the game was loaded from. */
export const readDataFile: ReadDataFile = async (file) => {
  const address = addresses[`../../assets/data/${file}.json`];
  if (!address) throw new Error(`${file} is not part of this build`);
  const response = await fetchGameFile(address);
  return response.json();
};
