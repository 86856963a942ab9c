import { composePictures } from './compose.ts';

await composePictures();
