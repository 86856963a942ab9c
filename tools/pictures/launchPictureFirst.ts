import type { Plugin } from 'vite';

const fetchedTags =
  /\s*<(?:script type="module"[^>]*><\/script>|link rel="(?:stylesheet|modulepreload|preload" as="image)"[^>]*>)/g;

/**
 * Moves the tags for scripts and styles below the launch picture: in the head, a file that hangs would delay the
 * picture.
 */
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
