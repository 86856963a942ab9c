import type { ComponentType, ReactNode } from 'react';
import { BehaviorSubject, filter, firstValueFrom } from 'rxjs';
import type { FeatureName } from '../../registry/contracts/FeatureLoader';
import type { PictureName, SmallPicture } from '../pictures/picture';

/**
 * All routes with their positional arguments. Each feature adds its own next to its pages:
 *
 *     declare module '../ui/navigation/Navigator' {
 *       interface Routes { '/guess': [game: GameModel, drawing: GameDrawing] }
 *     }
 */
// biome-ignore lint/suspicious/noEmptyInterface: features fill it
export interface Routes {}
export type RouteName = keyof Routes & string;

export interface PageProps<Name extends RouteName> {
  readonly args: Routes[Name];
}

export type Transition = 'slide' | 'fade' | 'none';

export interface PageDefinition<Name extends RouteName = RouteName> {
  /** Loads the page's module when it is first opened. Its default export is the page. */
  readonly load: () => Promise<{ default: ComponentType<PageProps<Name>> }>;
  /** The page uses this feature's services, which are loaded together with it. */
  readonly feature?: FeatureName;
  /** Pictures that are loaded together with the page, so that it doesn't open half empty. */
  readonly pictures?: () => readonly PictureName[];
  /** Does the same for those that it shows as bitmaps. */
  readonly smallPictures?: readonly SmallPicture[];
  readonly transition?: Transition;
  /** True if a swipe works as the back action on iPhones, which have no back button. */
  readonly swipeBack?: boolean;
  /** Called before the page renders, e.g. for its sound or its analytics event. */
  readonly onOpen?: (args: Routes[Name]) => void;
}

export type RouteTable = { readonly [Name in RouteName]: PageDefinition<Name> };

export interface PageEntry {
  readonly key: number;
  /** The route, or the name given to `pushPage`; may be empty. */
  readonly name: string;
  readonly content: () => ReactNode;
  readonly transition: Transition;
  readonly swipeBack?: boolean;
  readonly finish: (result: unknown) => void;
}

interface PushOptions {
  readonly name?: string;
  readonly transition?: Transition;
}

/** Returns true if it has handled the back action. */
export type BackHandler = () => boolean;

/** The stack of pages. Most are opened by their route; `pushPage` opens pages without one. */
export class Navigator {
  private nextKey = 1;
  private readonly backHandlers: Array<{ readonly key: number | undefined; readonly handle: BackHandler }> =
    [];
  private build: (name: string, args: readonly unknown[]) => Omit<PageEntry, 'key' | 'finish'> = (name) => {
    throw new Error(`The route table is missing, ${name} cannot open`);
  };

  readonly stack = new BehaviorSubject<readonly PageEntry[]>([]);

  /** The pages on the screen, set by the view. A newer one may still be built. */
  shown: readonly PageEntry[] | undefined;

  /** Loads a page in advance, so that it opens without a wait. */
  preload: (name: RouteName) => Promise<void> = async () => {};

  /** Called by the back action when only one page is left. */
  onExit: () => void = () => {};

  setTable(build: (name: string, args: readonly unknown[]) => Omit<PageEntry, 'key' | 'finish'>): void {
    this.build = build;
  }

  get top(): PageEntry | undefined {
    return this.stack.value.at(-1);
  }

  /** Names of the open pages, oldest first. */
  get names(): string[] {
    return this.stack.value.map((entry) => entry.name);
  }

  isOnTop(name: RouteName | (string & {})): boolean {
    return this.top?.name === name;
  }

  /**
   * Returns a function that tells whether the same page is still on top. Ask it after waiting for something: a banner
   * may have opened another page, which must not be covered, replaced or closed.
   */
  noteTop(): () => boolean {
    const { top } = this;
    return () => this.top === top;
  }

  /** Resolves when no other page lies above this one, also if it is closed. */
  async whenUncovered(page: number | undefined): Promise<void> {
    const isUncovered = (stack: readonly PageEntry[]) => !stack.slice(0, -1).some(({ key }) => key === page);
    await firstValueFrom(this.stack.pipe(filter(isUncovered)));
  }

  /** Opens a route above the others. Resolves to the value that the page is closed with. */
  push<Name extends RouteName>(name: Name, args: Routes[Name]): Promise<unknown> {
    return this.open(this.build(name, args), (stack, entry) => [...stack, entry]);
  }

  /** Replaces the top page. */
  replace<Name extends RouteName>(name: Name, args: Routes[Name]): Promise<unknown> {
    return this.open(this.build(name, args), (stack, entry) => [...stack.slice(0, -1), entry]);
  }

  /** Closes all pages and opens this one. */
  replaceAll<Name extends RouteName>(name: Name, args: Routes[Name]): Promise<unknown> {
    return this.open(this.build(name, args), (_, entry) => [entry]);
  }

  /** Opens a page without a route. Give it a name if other code has to find it. */
  pushPage(content: () => ReactNode, options: PushOptions = {}): Promise<unknown> {
    const { name = '', transition = 'slide' } = options;
    return this.open({ name, content, transition }, (stack, entry) => [...stack, entry]);
  }

  /** Closes the top page, unless it is the last one. */
  pop(result?: unknown): void {
    const stack = this.stack.value;
    if (stack.length > 1) this.set(stack.slice(0, -1), result);
  }

  popUntil(keep: (entry: PageEntry) => boolean): void {
    const stack = this.stack.value;
    const last = stack.findLastIndex(keep);
    this.set(stack.slice(0, Math.max(last, 0) + 1));
  }

  /** Closes this page, even if others lie above it. */
  remove(key: number, result?: unknown): void {
    const stack = this.stack.value;
    if (stack.length > 1) {
      this.set(
        stack.filter((entry) => entry.key !== key),
        result,
      );
    }
  }

  /**
   * Handles the back action of the phone or browser: asks the newest handler first. A page's handlers are only asked
   * while that page is on top; those of overlays have no page and are always asked.
   */
  back(): void {
    for (const { key, handle } of [...this.backHandlers].reverse()) {
      if ((key === undefined || key === this.top?.key) && handle()) return;
    }
    // A page that isn't on the screen yet can't ask the player, or give back what it was opened with.
    if (this.top && this.shown?.includes(this.top) === false) return;
    if (this.stack.value.length > 1) this.pop();
    else this.onExit();
  }

  onBack(handle: BackHandler, pageKey?: number): () => void {
    const entry = { key: pageKey, handle };
    this.backHandlers.push(entry);
    return () => {
      const index = this.backHandlers.indexOf(entry);
      if (index >= 0) this.backHandlers.splice(index, 1);
    };
  }

  private open(
    page: Omit<PageEntry, 'key' | 'finish'>,
    place: (stack: readonly PageEntry[], entry: PageEntry) => readonly PageEntry[],
  ): Promise<unknown> {
    return new Promise((finish) => {
      this.set(place(this.stack.value, { ...page, key: this.nextKey++, finish }));
    });
  }

  private set(stack: readonly PageEntry[], result?: unknown): void {
    const gone = this.stack.value.filter((entry) => !stack.includes(entry));
    this.stack.next(stack);
    for (const entry of gone) entry.finish(result);
  }
}

export const appNavigator = new Navigator();
