/** Environment variables of a build for a hosted project. Without any of them, the build uses the local backend. */
export const settingNames = {
  project: 'VITE_HOSTED_PROJECT',
  apiKey: 'VITE_HOSTED_API_KEY',
  app: 'VITE_HOSTED_APP',
  /** Region of the project's functions. */
  region: 'VITE_HOSTED_REGION',
  database: 'VITE_HOSTED_DATABASE',
  bucket: 'VITE_HOSTED_BUCKET',
  /** Push messages need both of these. */
  sender: 'VITE_HOSTED_SENDER',
  messageKey: 'VITE_HOSTED_MESSAGE_KEY',
  measurement: 'VITE_HOSTED_MEASUREMENT',
  /**
   * With this key, the functions accept requests only from this game. For documents, presence and files, the same has
   * to be switched on in the project.
   */
  attestationKey: 'VITE_HOSTED_ATTESTATION_KEY',
  facebookApp: 'VITE_HOSTED_FACEBOOK_APP',
  appleService: 'VITE_HOSTED_APPLE_SERVICE',
  productToken: 'VITE_HOSTED_PRODUCT_TOKEN',
  attributionToken: 'VITE_HOSTED_ATTRIBUTION_TOKEN',
  isAttributionTest: 'VITE_HOSTED_ATTRIBUTION_TEST',
} as const;

type Name = keyof typeof settingNames;
export type HostedSettings = Readonly<Record<Name, string>>;

const required: readonly Name[] = ['project', 'apiKey', 'app'];
/** If the first is set, the second has to be set, too. */
const pairs: ReadonlyArray<readonly [Name, Name]> = [
  ['sender', 'messageKey'],
  ['messageKey', 'sender'],
];

/** Returns undefined for a build without hosted settings. Throws if some required ones are missing. */
export function readHostedSettings(
  environment: Readonly<Record<string, unknown>>,
): HostedSettings | undefined {
  const value = (name: Name) => String(environment[settingNames[name]] ?? '').trim();
  const given = (Object.keys(settingNames) as Name[]).filter((name) => value(name));
  const known = new Set<string>(Object.values(settingNames));
  const unknown = Object.keys(environment).filter((key) => key.startsWith('VITE_HOSTED_') && !known.has(key));
  if (unknown.length > 0) throw new Error(`No such setting: ${unknown.join(', ')}`);
  if (given.length === 0) return undefined;
  const wanted = [...required, ...pairs.flatMap(([one, other]) => (value(one) ? [other] : []))];
  const missing = wanted.filter((name) => !value(name));
  if (missing.length > 0) {
    const list = missing.map((name) => settingNames[name]).join(', ');
    throw new Error(`The hosted project also needs these settings: ${list}`);
  }
  const project = value('project');
  return {
    ...(Object.fromEntries(given.map((name) => [name, value(name)])) as Record<Name, string>),
    ...Object.fromEntries(
      (Object.keys(settingNames) as Name[]).filter((name) => !value(name)).map((name) => [name, '']),
    ),
    region: value('region') || 'us-central1',
    database: value('database') || `https://${project}-default-rtdb.firebaseio.com`,
    bucket: value('bucket') || `${project}.firebasestorage.app`,
  };
}
