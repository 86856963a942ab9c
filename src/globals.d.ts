/** Filled in by the build. */
declare const __APP_VERSION__: string;
declare const __BUILD_TIME__: string;
