import type { Plugin } from 'vite';

const fetchedTags =
  /\s*<(?:script type="module"[^>]*><\/script>|link rel="(?:stylesheet|modulepreload|preload" as="image)"[^>]*>)/g;

/** Puts what the game fetches below the launch picture: in the head, one file that hangs would hold the picture back. */
export function launchPictureFirst(): Plugin {
  return {
    name: 'launch-picture-first',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (html) => {
        const tags = html.match(fetchedTags) ?? [];
        return html.replace(fetchedTags, '').replace(/\s*<\/body>/, (end) => tags.join('') + end);
      },
    },
  };
}
