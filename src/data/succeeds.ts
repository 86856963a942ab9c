/** Returns true if the write succeeds. Errors are only logged. */
export async function succeeds(write: Promise<unknown>, failure: string): Promise<boolean> {
  try {
    await write;
    return true;
  } catch (error) {
    console.error(failure, error);
    return false;
  }
}
