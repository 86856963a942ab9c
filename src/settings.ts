/** What a deployment may set when it builds the game. */
const environment = import.meta.env as Readonly<Record<string, string | undefined>>;

/** Where the backend answers; by default where the game itself comes from. */
const backendUrl = environment.VITE_BACKEND_URL ?? '/backend';

export const settings = {
  backendUrl,
  /** Any answer from here counts as being online. */
  lookUpAddress: environment.VITE_LOOK_UP_ADDRESS ?? `${backendUrl}/alive`,
  supportAddress: environment.VITE_SUPPORT_ADDRESS ?? 'support@scrawlix.example',
  siteHost: environment.VITE_SITE_HOST ?? `${backendUrl}/site`,
  dataHost: environment.VITE_DATA_HOST ?? `${backendUrl}/data`,
  linkHost: environment.VITE_LINK_HOST ?? '',
  /** Pages of the game in the networks, with their address inside the network's app; "" for none. */
  social: {
    instagram: {
      app: environment.VITE_INSTAGRAM_APP ?? '',
      page: environment.VITE_INSTAGRAM_PAGE ?? '',
    },
    community: {
      app: environment.VITE_COMMUNITY_PAGE ?? '',
      page: environment.VITE_COMMUNITY_PAGE ?? '',
    },
    facebook: { app: environment.VITE_FACEBOOK_APP ?? '', page: environment.VITE_FACEBOOK_PAGE ?? '' },
    twitter: { app: environment.VITE_TWITTER_APP ?? '', page: environment.VITE_TWITTER_PAGE ?? '' },
  },
  storeAddress: environment.VITE_STORE_ADDRESS ?? '/',
  wordData: {
    key: environment.VITE_WORD_DATA_KEY ?? '',
    vector: environment.VITE_WORD_DATA_VECTOR ?? '',
  },
  /** What the attribution service calls our milestones. */
  attributionTokens: {
    signUp: environment.VITE_TOKEN_SIGN_UP ?? 'r3hdqo',
    login: environment.VITE_TOKEN_LOGIN ?? 'w8ckzm',
    tutorialComplete: environment.VITE_TOKEN_TUTORIAL_COMPLETE ?? 'k2wz9c',
    levelUp: environment.VITE_TOKEN_LEVEL_UP ?? 't5nxea',
    firstDrawingSent: environment.VITE_TOKEN_FIRST_DRAWING_SENT ?? 'h6qzkd',
  },
} as const;
