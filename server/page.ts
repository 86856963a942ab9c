/**
 * The frame of the backend's own pages. The game shows them inside itself, so a form is sent without leaving the
 * page: that would add a step to the game's history, and its back action would once do nothing.
 */
export function page(title: string, body: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeHtml(title)}</title>
<style>
  body { font: 17px/1.5 system-ui, sans-serif; max-width: 32em; margin: 0 auto; padding: 24px 20px; color: #23304a; }
  h1 { font-size: 26px; line-height: 1.2; }
  label { display: block; margin: 16px 0; font-weight: 600; }
  input:not([type=checkbox]) { display: block; box-sizing: border-box; width: 100%; margin-top: 6px; padding: 12px;
    font: inherit; border: 2px solid #c9d3e6; border-radius: 12px; }
  fieldset { border: 2px solid #c9d3e6; border-radius: 12px; margin: 16px 0; max-height: 40vh; overflow: auto; }
  .choice { margin: 8px 0; font-weight: 400; }
  button, .button { display: block; box-sizing: border-box; width: 100%; text-align: center;
    text-decoration: none; margin: 12px 0; padding: 14px; font: inherit; font-weight: 700; border: 0;
    border-radius: 14px; background: #2b6be4; color: #fff; cursor: pointer; }
  button.quiet { background: #e6ecf7; color: #23304a; }
</style>
<h1>${escapeHtml(title)}</h1>
${body}
<script>
  document.addEventListener('submit', async (event) => {
    event.preventDefault();
    const body = new URLSearchParams(new FormData(event.target, event.submitter));
    const answer = await fetch(location.href, { method: 'POST', body }).then((sent) => sent.text(), () => '');
    if (!answer) return alert('That did not get through. Please try again.');
    document.open();
    document.write(answer);
    document.close();
  });
</script>
</html>`;
}

const entities: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => entities[character]!);
}
