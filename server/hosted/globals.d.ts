/** What `npm run hosted` tells the functions of the project that they are made for. */
declare const __PLACE__: {
  readonly region: string;
  readonly databaseRegion: string;
  /** Only phones that can prove to run this game are heard. */
  readonly isAttested: boolean;
  readonly isForContract: boolean;
};
