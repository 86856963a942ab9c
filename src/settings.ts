/** What a deployment may set when it builds the game. */
const environment = import.meta.env as Readonly<Record<string, string | undefined>>;

export interface AdUnits {
  readonly banner: string;
  readonly interstitial: { readonly drawSend: string; readonly event: string };
  readonly rewarded: Readonly<Record<'specialWordsW2E' | 'shopCoinsW2E' | 'guessGiveUpW2E', string>>;
}

/** Ad units of a phone build, one a place. A build that names none shows no ads of a network. */
function adUnits(): AdUnits | undefined {
  const { VITE_AD_BANNER, VITE_AD_DRAW_SEND, VITE_AD_EVENT } = environment;
  const { VITE_AD_SPECIAL_WORDS, VITE_AD_SHOP_COINS, VITE_AD_GIVE_UP } = environment;
  if (!VITE_AD_SHOP_COINS) return undefined;
  return {
    banner: VITE_AD_BANNER ?? '',
    interstitial: { drawSend: VITE_AD_DRAW_SEND ?? '', event: VITE_AD_EVENT ?? '' },
    rewarded: {
      specialWordsW2E: VITE_AD_SPECIAL_WORDS ?? VITE_AD_SHOP_COINS,
      shopCoinsW2E: VITE_AD_SHOP_COINS,
      guessGiveUpW2E: VITE_AD_GIVE_UP ?? VITE_AD_SHOP_COINS,
    },
  };
}

/**
 * A hosted project signs players in only with a provider that knows the game; Apple knows the apps on its phones by
 * itself. The local backend has a page that stands in for both.
 */
function signInProviders() {
  const { MODE, VITE_HOSTED_PROJECT, VITE_HOSTED_FACEBOOK_APP, VITE_HOSTED_APPLE_SERVICE } = environment;
  return {
    facebook: !VITE_HOSTED_PROJECT || Boolean(VITE_HOSTED_FACEBOOK_APP),
    apple: !VITE_HOSTED_PROJECT || MODE === 'phone' || Boolean(VITE_HOSTED_APPLE_SERVICE),
  };
}

/** Where the backend answers; by default where the game itself comes from. */
const backendUrl = environment.VITE_BACKEND_URL ?? '/backend';

export const settings = {
  ads: {
    units: adUnits(),
    /** Shows the network's sample ads. */
    isTesting: environment.VITE_AD_TEST === 'true',
    /** Without a network a short pause earns what a video would. */
    hasStandIn: environment.VITE_AD_STAND_IN !== 'false',
  },
  backendUrl,
  signIn: signInProviders(),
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
