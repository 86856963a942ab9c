import type { InterstitialAdPlacement } from '../../records/tracking';

/** All values are in seconds. */
export interface InterstitialAdConfig {
  /** From the start of the game to the first ad. */
  readonly initialLimit: number;
  /** Between two ads of the same placement. */
  readonly limits: Readonly<Partial<Record<InterstitialAdPlacement, number>>>;
}

const usualLimit = 60;
export const builtInInterstitials: InterstitialAdConfig = {
  initialLimit: usualLimit,
  limits: { drawSend: usualLimit, event: usualLimit },
};

type Json = Readonly<Record<string, unknown>>;
const isObject = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function parse(text: string): Json {
  try {
    const value: unknown = JSON.parse(text);
    return isObject(value) ? value : {};
  } catch {
    return {};
  }
}

/** Returns the built-in values if the text is invalid. */
export function readInterstitialConfig(text: string): InterstitialAdConfig {
  const { interstitial_initial_limit: initial, interstitial_limit: limits } = parse(text);
  if (!isObject(limits) || !Object.values(limits).every(Number.isInteger)) return builtInInterstitials;
  return {
    initialLimit: Number.isInteger(initial) ? (initial as number) : usualLimit,
    limits: { ...builtInInterstitials.limits, ...limits },
  };
}

/** Returns whether the drawing screen may show a banner. */
export function readBannerConfig(text: string): boolean {
  const { enabled, screens } = parse(text);
  const isSound = isObject(screens) && Object.values(screens).every((value) => typeof value === 'boolean');
  return enabled === true && isSound && screens.drawing === true;
}

export interface InterstitialMoment {
  /** Number of starts of the game on this device, this one included. */
  readonly startCount: number;
  readonly drawings: number;
  /** Seconds since the game was started. */
  readonly running: number;
  /** Seconds since the last ad of this placement. */
  readonly pause: number;
}

/** No ads in a player's first session until a few drawings are made, nor shortly after a start or another ad. */
export function isInterstitialDue(
  { startCount, drawings, running, pause }: InterstitialMoment,
  { initialLimit, limits }: InterstitialAdConfig,
  placement: InterstitialAdPlacement,
): boolean {
  const isSettled = startCount > 1 || drawings > 3;
  return isSettled && running >= initialLimit && pause >= (limits[placement] ?? usualLimit);
}
