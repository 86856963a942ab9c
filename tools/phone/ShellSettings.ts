/** What the shells need to know beside `capacitor.config.ts`. */
export interface ShellSettings {
  /** Invitations point here: "play.example.org". Without it they open a browser. */
  readonly linkHost?: string;
  /** The ad network ends an app that doesn't name itself. */
  readonly adApp: string;
}
