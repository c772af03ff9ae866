import type { ReactNode } from 'react';
import { ChangeNotifier, type ValueListenable, ValueNotifier } from '../change_notifier';
import { reportUncaught } from '../report_uncaught';
import { type Destination, findDestination, lookUp } from './destination';
import type { NavigationObserver } from './navigation_observer';
import { type PageStyle, pushStyle } from './page_style';
import { Route, type RouteOwner, type RouteSpec } from './route';
import type { RouteLocation } from './route_location';
import { type RouteLayer, type RoutePhase, RouteStack, type StackHost } from './route_stack';
import { type PageDefinition, type Redirect, RouteTable, type ShellDefinition } from './route_table';
import { ShellBranches } from './shell_branches';

export interface RouterOptions {
  readonly routes: readonly (PageDefinition | ShellDefinition)[];
  /** Asked before a page's own redirect, for every known location. */
  readonly redirect?: Redirect;
  /** Draws a location that can't be shown: unknown, redirected too often, or its redirect failed. */
  readonly buildError: (location: RouteLocation, error: unknown) => ReactNode;
  readonly onError: (error: unknown) => void;
  readonly observers?: readonly NavigationObserver[];
}

export interface PageOptions {
  readonly name?: string;
  readonly style?: PageStyle;
}

/**
 * The pages and overlays of the app: one root stack, in which a shell holds the stacks of its branches.
 * Services and state holders navigate through it as screens do; it needs no view. It notifies after every change.
 */
export class Router extends ChangeNotifier {
  private readonly table: RouteTable;
  private readonly root: RouteStack;
  private readonly host: StackHost;
  private readonly owner: RouteOwner;
  private readonly currentLocation = new ValueNotifier<RouteLocation | null>(null);
  private views = 0;
  private lastId = 0;
  private navigation = 0;
  private knownTop: Route | null = null;

  constructor(private readonly options: RouterOptions) {
    super();
    this.table = new RouteTable(options.routes);
    this.host = {
      observer: {
        didPush: (route, previous) => this.tell((observer) => observer.didPush?.(route, previous)),
        didPop: (route, previous) => this.tell((observer) => observer.didPop?.(route, previous)),
        didRemove: (route, previous) => this.tell((observer) => observer.didRemove?.(route, previous)),
        didReplace: (route, old) => this.tell((observer) => observer.didReplace?.(route, old)),
      },
      animates: () => this.views > 0,
    };
    this.owner = {
      close: (route, result) => this.close(route, result),
      isTop: (route) => this.topRoutes.includes(route),
      isFirst: (route) => this.stackOf(route)?.routes[0] === route,
    };
    this.root = new RouteStack(this.host);
  }

  /** Where the top-most page with a location is. Overlays and pages without a location don't change it. */
  get location(): ValueListenable<RouteLocation | null> {
    return this.currentLocation;
  }

  /** Replaces everything, overlays too, with the page at a location. */
  go(location: string, extra?: unknown): void {
    const arrive = (destination: Destination) => this.change(() => this.show(destination));
    const waits = this.navigate(location, extra, arrive, () => {});
    if (waits && !this.root.top) {
      // Something has to show while the first redirects are decided.
      arrive(lookUp(this.table, location, extra));
    }
  }

  /** Resolves with what the page is closed with, or undefined when it goes without a result. */
  push<T>(location: string, extra?: unknown): Promise<T | undefined> {
    return this.open<T>(location, extra, (stack, route) => stack.push(route));
  }

  /** Puts a page in the place of the top one, whose opener gets undefined. */
  replace<T>(location: string, extra?: unknown): Promise<T | undefined> {
    return this.open<T>(location, extra, (stack, route) => {
      const old = stack.routes.findLast(({ kind }) => kind === 'page' || kind === 'shell');
      if (old) {
        stack.replace(old, route);
      } else {
        stack.push(route);
      }
    });
  }

  /** Opens a page that has no location of its own, above everything. */
  pushPage<T>(build: (route: Route<T>) => ReactNode, options: PageOptions = {}): Promise<T | undefined> {
    const { name = null, style = pushStyle } = options;
    return this.present<T>({ kind: 'page', name, style, build }).result;
  }

  /** Opens an overlay or a page above everything. */
  present<T>(spec: RouteSpec<T>): Route<T> {
    const route = this.create(spec);
    this.change(() => this.root.push(route));
    return route;
  }

  /** Whether `pop` would close something. */
  get canPop(): boolean {
    return this.poppable !== null;
  }

  /** Closes the top-most route without asking it. False when only the first page is left. */
  pop(result?: unknown): boolean {
    const route = this.poppable;
    route?.close(result);
    return route !== null;
  }

  /** Closes the top-most route if it may be left. A back button on the screen does this too. */
  maybePop(result?: unknown): boolean {
    const refusing = this.topRoutes.flatMap((route) => [...route.popScopes]).filter(({ canPop }) => !canPop);
    if (refusing.length > 0) {
      for (const scope of refusing) {
        scope.onRefused();
      }
      return false;
    }
    return this.root.top?.pinned ? false : this.pop(result);
  }

  // For the view.

  get layers(): readonly RouteLayer[] {
    return this.root.layers;
  }

  /** From now on routes come and go with their motions, whose end the view reports. */
  attachView(): () => void {
    this.views += 1;
    return () => {
      this.views -= 1;
      if (this.views === 0) {
        this.change(() => {
          for (const stack of this.stacks) {
            stack.endMotions();
          }
        });
      }
    };
  }

  endMotion(route: Route, phase: RoutePhase): void {
    this.change(() => {
      for (const stack of this.stacks) {
        stack.endMotion(route, phase);
      }
    });
  }

  selectBranch(shell: ShellBranches, index: number): void {
    this.change(() => {
      const again = shell.currentIndex === index;
      this.showBranch(shell, index, again);
    });
  }

  private get stacks(): readonly RouteStack[] {
    return [this.root, ...this.root.layers.flatMap(({ route }) => route.shell?.stacks ?? [])];
  }

  /** The route on top and, when that is a shell, the one on top of its branch. */
  private get topRoutes(): readonly Route[] {
    const { top } = this.root;
    const inner = top?.shell?.top;
    return [inner, top].filter((route) => route !== null && route !== undefined);
  }

  private get poppable(): Route | null {
    const top = this.root.routes.findLast(({ pinned }) => !pinned);
    return [top?.shell?.top, top].find((route) => route?.canPop) ?? null;
  }

  private stackOf(route: Route): RouteStack | undefined {
    return this.stacks.find(({ routes }) => routes.includes(route));
  }

  private close(route: Route, result: unknown): void {
    const stack = this.stackOf(route);
    if (stack && stack.routes[0] !== route) {
      this.change(() => stack.pop(route, result));
    }
  }

  private open<T>(
    location: string,
    extra: unknown,
    place: (stack: RouteStack, route: Route) => void,
  ): Promise<T | undefined> {
    return new Promise((resolve) => {
      const arrive = (destination: Destination) => {
        const route = this.createPage<T>(destination);
        this.change(() => place(this.stackFor(destination), route));
        resolve(route.result);
      };
      this.navigate(location, extra, arrive, () => resolve(undefined));
    });
  }

  /**
   * A navigation that begins while an older one still waits for its redirects makes the older one void.
   * Answers whether this one has to wait.
   */
  private navigate(
    location: string,
    extra: unknown,
    arrive: (destination: Destination) => void,
    giveUp: () => void,
  ): boolean {
    this.navigation += 1;
    const navigation = this.navigation;
    const settle = (destination: Destination) => {
      if (navigation !== this.navigation) {
        giveUp();
        return;
      }
      if (destination.error !== null) {
        this.options.onError(destination.error);
      }
      arrive(destination);
    };
    const destination = findDestination(this.table, this.options.redirect, location, extra);
    if (destination instanceof Promise) {
      void destination.then(settle);
      return true;
    }
    settle(destination);
    return false;
  }

  private show(destination: Destination): void {
    const branch = destination.hit?.branch;
    if (!branch) {
      this.settleIn(this.root, destination);
      return;
    }
    const there = this.root.routes.find((route) => route.shell?.definition === branch.shell);
    const route = there ?? this.createShell(branch.shell);
    if (route.shell) {
      route.shell.currentIndex = branch.index;
      const stack = route.shell.stacks[branch.index];
      if (stack) {
        this.settleIn(stack, destination);
      }
    }
    this.root.reset(route);
  }

  /** Makes a page the only one of a stack. The page that is there stays when it is the same one. */
  private settleIn(stack: RouteStack, destination: Destination): void {
    const [first] = stack.routes;
    const { hit, match } = destination;
    const same =
      hit !== null &&
      first?.page === hit.page &&
      !hit.page.alwaysNew &&
      first.match?.location.path === match.location.path;
    if (!same) {
      stack.reset(this.createPage(destination));
      return;
    }
    first.match = match;
    stack.refresh(first);
    stack.reset(first);
  }

  private showBranch(shell: ShellBranches, index: number, atFirstPage: boolean): void {
    const stack = shell.stacks[index];
    const branch = shell.definition.branches[index];
    if (!stack || !branch) {
      throw new RangeError(`The shell has no branch ${index}`);
    }
    if (atFirstPage || !stack.top) {
      this.settleIn(stack, lookUp(this.table, branch[0].path, undefined));
    }
    shell.currentIndex = index;
  }

  /** A page of a branch opens inside the shell while that shows, and above everything otherwise. */
  private stackFor({ hit }: Destination): RouteStack {
    const shell = this.root.top?.shell;
    const branch = hit?.branch;
    if (!shell || !branch || shell.definition !== branch.shell) {
      return this.root;
    }
    this.showBranch(shell, branch.index, false);
    return shell.stacks[branch.index] ?? this.root;
  }

  private createPage<T>({ hit, match, error }: Destination): Route<T> {
    if (!hit) {
      const build = () => this.options.buildError(match.location, error);
      return this.create<T>({ kind: 'page', name: null, style: pushStyle, match, build });
    }
    const { page } = hit;
    return this.create<T>({
      kind: 'page',
      name: page.name,
      style: page.style?.(match) ?? pushStyle,
      page,
      match,
      build: (route) => page.build(route.match ?? match),
    });
  }

  private createShell(definition: ShellDefinition): Route {
    const shell = new ShellBranches(definition, this.host);
    // The view draws a shell itself, because its frame needs the branches' views.
    return this.create({ kind: 'shell', name: definition.name, style: pushStyle, shell, build: () => null });
  }

  private create<T>(spec: RouteSpec<T>): Route<T> {
    this.lastId += 1;
    return new Route(this.owner, spec, this.lastId);
  }

  private change(action: () => void): void {
    action();
    const [top] = this.topRoutes;
    const previousTop = this.knownTop;
    if (top && top !== previousTop) {
      this.knownTop = top;
      this.tell((observer) => observer.didChangeTop?.(top, previousTop));
    }
    this.currentLocation.value = this.findLocation();
    this.notifyListeners();
  }

  private findLocation(): RouteLocation | null {
    for (const route of this.root.routes.toReversed()) {
      const match = route.shell ? route.shell.top?.match : route.match;
      if (match) {
        return match.location;
      }
    }
    return null;
  }

  private tell(call: (observer: NavigationObserver) => void): void {
    for (const observer of this.options.observers ?? []) {
      try {
        call(observer);
      } catch (error) {
        reportUncaught(error);
      }
    }
  }
}
