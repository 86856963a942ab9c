/** What the shells need to know beside `capacitor.config.ts`. */
export interface ShellSettings {
  /** Invitations point here: "play.example.org". Without it they open a browser. */
  readonly linkHost?: string;
  /** The ad network ends an app that doesn't name itself. */
  readonly adApp: string;
  /** Only where the game runs on a hosted project. */
  readonly hosted?: HostedShell;
}

export interface HostedShell {
  /** The file about this app that the project's console hands out. */
  readonly projectFile: string;
  /** What Facebook calls the game, and what the game proves that with. */
  readonly facebookApp: string;
  readonly facebookToken: string;
}
