import { composePictures, output } from './compose.ts';

const version = await composePictures(console.log);
console.log(`Pictures ${version} are in ${output}`);
