/** Whether a write got through. What it failed to do is said in the log alone. */
export async function succeeds(write: Promise<unknown>, failure: string): Promise<boolean> {
  try {
    await write;
    return true;
  } catch (error) {
    console.error(failure, error);
    return false;
  }
}
