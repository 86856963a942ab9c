/** Set by `npm run hosted` for the project that the functions are built for. */
declare const __PLACE__: {
  readonly region: string;
  readonly databaseRegion: string;
  /** True if only phones that can prove to run this game are accepted. */
  readonly isAttested: boolean;
  readonly isForContract: boolean;
  readonly hasRobots: boolean;
  /** Undefined if the functions were built without settings; then the deployment's defaults apply. */
  readonly project?: {
    readonly projectId: string;
    readonly databaseURL: string;
    readonly storageBucket: string;
  };
};
