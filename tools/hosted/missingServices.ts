import { type HostedSettings, settingNames } from '../../src/backend/hosted/hostedSettings.ts';

type Name = keyof HostedSettings;

/** What the game does without, by the settings that would bring it. */
const services: ReadonlyArray<readonly [without: string, ...names: Name[]]> = [
  ['Nobody can sign in with Facebook, and the game hides its buttons', 'facebookApp'],
  ['Nobody can sign in with Apple in a browser, and the game hides its button', 'appleService'],
  ['Closed games get no messages in a browser', 'sender', 'messageKey'],
  ['Nobody counts the game’s milestones', 'measurement'],
];

/** Says what a project named by these settings lacks. */
export const missingServices = (settings: HostedSettings): string[] =>
  services.flatMap(([without, ...names]) => {
    const missing = names.filter((name) => !settings[name]).map((name) => settingNames[name]);
    return missing.length > 0 ? [`${without}: ${missing.join(' and ')} would change that.`] : [];
  });
