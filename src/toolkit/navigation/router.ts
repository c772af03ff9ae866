import type { ReactNode } from 'react';
import { ChangeNotifier, type ValueListenable, ValueNotifier } from '../change_notifier';
import { reportUncaught } from '../report_uncaught';
import { type Destination, findDestination, findPage } from './find_destination';
import type { NavigationChange, NavigationObserver } from './navigation_observer';
import { type PageStyle, pushStyle } from './page_style';
import { Route, type RouteOwner, type RouteSpec } from './route';
import type { RouteDefinition, ShellDefinition } from './route_definition';
import type { RouteLocation } from './route_location';
import { Shell } from './shell';

export interface RouterOptions {
  readonly routes: readonly RouteDefinition[];
  /** Draws the page for a location that leads nowhere. */
  readonly buildError: (location: RouteLocation) => ReactNode;
  readonly observers?: readonly NavigationObserver[];
}

/**
 * The pages and overlays of the app in one stack. Services and state holders navigate through it as screens do;
 * it needs no view. It notifies after every change.
 */
export class Router extends ChangeNotifier implements RouteOwner {
  readonly #options: RouterOptions;
  readonly #location = new ValueNotifier<RouteLocation | null>(null);
  #routes: readonly Route[] = [];
  #goes = 0;

  constructor(options: RouterOptions) {
    super();
    this.#options = options;
  }

  /** From the lowest up. */
  get routes(): readonly Route[] {
    return this.#routes;
  }

  /** Where the top page with a location is. Overlays and pages without a location don't change it. */
  get location(): ValueListenable<RouteLocation | null> {
    return this.#location;
  }

  /**
   * Replaces everything but barriers, overlays too, with the page at a location. A shell that is there keeps its
   * state. What still waits for a redirect is void.
   */
  go(location: string, extra?: unknown): void {
    this.#goes += 1;
    const goes = this.#goes;
    const destination = this.#findDestination(location, extra);
    if (!(destination instanceof Promise)) {
      this.#settle(destination);
      return;
    }
    if (this.#routes.length === 0) {
      // Something has to show while the first redirect is decided.
      this.#settle(findPage(this.#options.routes, location, extra));
    }
    void destination.then((found) => goes === this.#goes && this.#settle(found));
  }

  /**
   * Resolves with what the page is closed with, or null when it goes without a result. A location inside a shell
   * has its one place there: the app goes to it.
   */
  push<T>(location: string, extra?: unknown): Promise<T | null> {
    return this.#open<T>(location, extra, (route) => this.#add(route));
  }

  /** Puts a page in the place of the top one, whose opener gets null. */
  replace<T>(location: string, extra?: unknown): Promise<T | null> {
    return this.#open<T>(location, extra, (route) => {
      const place = this.#routes.findLastIndex(({ spec }) => spec.kind === 'page');
      this.#change([...this.#keep(place), route], { kind: 'replace', route });
    });
  }

  /** Opens a page that has no location of its own. */
  pushPage<T>(
    name: string,
    build: (route: Route<T>) => ReactNode,
    style: PageStyle = pushStyle,
  ): Promise<T | null> {
    return this.present<T>({ kind: 'page', name, style, build }).result;
  }

  /** Opens a page or an overlay above everything but barriers. */
  present<T>(spec: RouteSpec<T>): Route<T> {
    const route = new Route<T>(this, spec);
    this.#add(route);
    return route;
  }

  /** Closes the top route without asking it. Nothing happens when only the first page is left. */
  pop(result: unknown = null): void {
    this.#routes.findLast(({ spec }) => spec.kind !== 'barrier')?.close(result);
  }

  /** What a system back does: closes the top route if that may be left now. Answers whether it did. */
  maybePop(): boolean {
    const top = this.#routes.at(-1);
    if (top?.spec.kind === 'barrier') {
      return false;
    }
    const scopes = [top, top?.spec.shell?.current].flatMap((route) => [...(route?.popScopes ?? [])]);
    const refusing = scopes.filter(({ canPop }) => !canPop);
    for (const scope of refusing) {
      scope.onRefused();
    }
    if (!top?.canPop || refusing.length > 0) {
      return false;
    }
    top.close();
    return true;
  }

  /** Shows another page of a shell, as it was left. */
  selectBranch(shell: Shell<Route>, index: number): void {
    const branch = shell.definition.branches[index];
    if (branch && index !== shell.currentIndex) {
      this.#showBranch(shell, findPage([shell.definition], branch.path, undefined));
      this.#change(this.#routes);
    }
  }

  // What a route asks.

  close(route: Route, result: unknown): void {
    if (!this.canClose(route)) {
      return;
    }
    const kind = route === this.#routes.at(-1) ? 'pop' : 'remove';
    route.finish(result);
    this.#change(
      this.#routes.filter((other) => other !== route),
      { kind, route },
    );
  }

  canClose(route: Route): boolean {
    return this.#routes.indexOf(route) > 0;
  }

  isTop(route: Route): boolean {
    const top = this.#routes.at(-1);
    return top !== undefined && (route === top || route === top.spec.shell?.current);
  }

  /** Never fails: an error in a redirect leads to the page for unknown locations. */
  #findDestination(location: string, extra: unknown): Destination | Promise<Destination> {
    const fail = (error: unknown) => {
      reportUncaught(error);
      return findPage([], location, extra);
    };
    try {
      const destination = findDestination(this.#options.routes, location, extra);
      return destination instanceof Promise ? destination.catch(fail) : destination;
    } catch (error) {
      return fail(error);
    }
  }

  async #open<T>(location: string, extra: unknown, place: (route: Route<T>) => void): Promise<T | null> {
    const goes = this.#goes;
    let destination = this.#findDestination(location, extra);
    if (destination instanceof Promise) {
      destination = await destination;
      if (goes !== this.#goes) {
        return null;
      }
    }
    if (destination.shell) {
      this.go(`${destination.match.location}`, extra);
      return null;
    }
    const route = this.#createPage<T>(destination);
    place(route);
    return route.result;
  }

  #settle(destination: Destination): void {
    const { shell } = destination;
    if (!shell) {
      this.#leaveOnly(this.#createPage(destination));
      return;
    }
    const route =
      this.#routes.find(({ spec }) => spec.shell?.definition === shell) ?? this.#createShell(shell);
    if (route.spec.shell) {
      this.#showBranch(route.spec.shell, destination);
    }
    this.#leaveOnly(route);
  }

  #leaveOnly(route: Route): void {
    const isNew = !this.#routes.includes(route);
    this.#change([route, ...this.#keep(0)], isNew ? { kind: 'push', route } : undefined);
  }

  /** The lowest routes and all barriers. */
  #keep(count: number): readonly Route[] {
    return this.#routes.filter(({ spec }, index) => index < count || spec.kind === 'barrier');
  }

  #showBranch(shell: Shell<Route>, destination: Destination): void {
    const index = shell.definition.branches.findIndex(({ path }) => path === destination.page?.path);
    shell.pages[index] ??= this.#createPage(destination);
    shell.currentIndex = index;
  }

  #createPage<T>({ match, page }: Destination): Route<T> {
    const { location } = match;
    return new Route<T>(this, {
      kind: 'page',
      name: page?.name ?? 'unknown',
      style: page?.style?.(match) ?? pushStyle,
      location,
      build: () => (page ? page.build(match) : this.#options.buildError(location)),
    });
  }

  #createShell(definition: ShellDefinition): Route {
    const shell = new Shell<Route>(definition);
    // The view draws a shell itself, because its frame needs the branches' views.
    return new Route(this, {
      kind: 'page',
      name: definition.name,
      style: pushStyle,
      shell,
      build: () => null,
    });
  }

  #add(route: Route): void {
    this.#change([...this.#routes, route], { kind: 'push', route });
  }

  /** Everything is as it will stay before anyone hears of it: whoever does may navigate again. */
  #change(routes: readonly Route[], change?: NavigationChange): void {
    const isBarrier = ({ spec }: Route) => spec.kind === 'barrier';
    const next = routes.toSorted((a, b) => Number(isBarrier(a)) - Number(isBarrier(b)));
    const gone = this.#routes.filter((route) => !next.includes(route)).toReversed();
    const [top, topBefore] = [next.at(-1), this.#routes.at(-1)];
    this.#routes = next;
    for (const route of gone) {
      route.finish(null);
    }

    const changes: NavigationChange[] = gone
      .filter((route) => route !== change?.route)
      .map((route) => ({ kind: 'remove', route }));
    if (change) {
      changes.push(change);
    }
    if (top && top !== topBefore) {
      changes.push({ kind: 'top', route: top });
    }
    this.#tell(changes);
    this.#location.value = this.#findLocation();
    this.notifyListeners();
  }

  #findLocation(): RouteLocation | null {
    const route = this.#routes.findLast(({ spec }) => spec.location ?? spec.shell);
    return route?.spec.location ?? route?.spec.shell?.current?.spec.location ?? null;
  }

  #tell(changes: readonly NavigationChange[]): void {
    for (const observer of this.#options.observers ?? []) {
      for (const change of changes) {
        try {
          observer(change);
        } catch (error) {
          reportUncaught(error);
        }
      }
    }
  }
}
