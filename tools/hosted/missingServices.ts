import { type HostedSettings, settingNames } from '../../src/backend/hosted/hostedSettings.ts';

type Name = keyof HostedSettings;

/** Drawbacks of missing settings, each with the settings that would end it. */
const services: ReadonlyArray<readonly [without: string, ...names: Name[]]> = [
  ['Nobody can sign in with Facebook, and the game hides its buttons', 'facebookApp'],
  ['Nobody can sign in with Apple in a browser, and the game hides its button', 'appleService'],
  ['Closed games get no messages in a browser', 'sender', 'messageKey'],
  ['Nobody counts the game’s milestones', 'measurement'],
];

/** Returns a sentence for each service that these settings leave out. */
export const missingServices = (settings: HostedSettings): string[] =>
  services.flatMap(([without, ...names]) => {
    const missing = names.filter((name) => !settings[name]).map((name) => settingNames[name]);
    return missing.length > 0 ? [`${without}: ${missing.join(' and ')} would change that.`] : [];
  });
