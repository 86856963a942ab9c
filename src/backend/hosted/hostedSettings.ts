/** What a build names to run on a hosted project. `VITE_HOSTED_PROJECT` decides that it does. */
export const settingNames = {
  project: 'VITE_HOSTED_PROJECT',
  apiKey: 'VITE_HOSTED_API_KEY',
  app: 'VITE_HOSTED_APP',
  /** Where the project's functions run. */
  region: 'VITE_HOSTED_REGION',
  database: 'VITE_HOSTED_DATABASE',
  bucket: 'VITE_HOSTED_BUCKET',
  /** Messages to closed games need both. */
  sender: 'VITE_HOSTED_SENDER',
  messageKey: 'VITE_HOSTED_MESSAGE_KEY',
  measurement: 'VITE_HOSTED_MEASUREMENT',
  /** With it the functions hear this game alone. For documents, presence and files the project has a switch each. */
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
/** One means nothing without the other. */
const pairs: ReadonlyArray<readonly [Name, Name]> = [
  ['sender', 'messageKey'],
  ['messageKey', 'sender'],
];

/** Undefined for a build that names nothing hosted; half a project is refused, with all that is missing. */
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
    throw new Error(`The hosted project is only half described. Missing: ${list}`);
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
