/** What `npm run hosted` tells the functions of the project that they are made for. */
declare const __PLACE__: {
  readonly region: string;
  readonly databaseRegion: string;
  /** Only phones that can prove to run this game are heard. */
  readonly isAttested: boolean;
  readonly isForContract: boolean;
  readonly hasRobots: boolean;
  /** Which of the project's databases and buckets are the game's. What deploys the functions knows the usual ones. */
  readonly project?: {
    readonly projectId: string;
    readonly databaseURL: string;
    readonly storageBucket: string;
  };
};
