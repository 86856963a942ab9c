/** Settings of the phone shells that `capacitor.config.ts` doesn't have. */
export interface ShellSettings {
  /** Host of invitation links, such as "play.example.org". */
  readonly linkHost: string;
  /** The app's id at the ad network, whose package ends an app without one. */
  readonly adApp: string;
  /** Set only if the game runs on a hosted project. */
  readonly hosted?: HostedShell;
}

export interface HostedShell {
  /** Path of the app's configuration file, which the project's console offers for download. */
  readonly projectFile: string;
  /** The game's id at Facebook, and the client token that belongs to it. */
  readonly facebookApp: string;
  readonly facebookToken: string;
}
