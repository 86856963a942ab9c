/** Filled in by the build. */
declare const __APP_VERSION__: string;
declare const __BUILD_TIME__: string;
/** Whether this build runs on a hosted project. */
declare const __HOSTED__: boolean;
