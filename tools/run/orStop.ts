/** Reads settings. If some are missing, ends the command with the reason alone, without a stack trace. */
export function orStop<Settings>(read: () => Settings): Settings {
  try {
    return read();
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    process.exit(1);
  }
}
