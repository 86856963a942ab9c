/**
 * Puts a text on the clipboard. Fails if the browser refuses that. Android's browsers inside other apps refuse the
 * newer way, and pages without https don't have it.
 */
export async function copyText(text: string): Promise<void> {
  // Chrome would ask whether the game may see what the player has copied, and wait for the answer. A tap that has opened
  // a link doesn't count any more.
  if (navigator.userActivation?.isActive === false) throw new Error('Copying needs a tap just before');
  try {
    await navigator.clipboard.writeText(text);
  } catch (error) {
    if (!copySelected(text)) throw error;
  }
}

function copySelected(text: string): boolean {
  const focused = document.activeElement;
  const field = document.createElement('textarea');
  field.value = text;
  // Otherwise the phone's keyboard would come up, or the page scroll.
  field.readOnly = true;
  field.style.position = 'fixed';
  document.body.append(field);
  field.select();
  const isCopied = document.execCommand('copy');
  field.remove();
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  return isCopied;
}
