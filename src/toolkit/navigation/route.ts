import type { ReactNode } from 'react';
import type { PageStyle } from './page_style';
import type { PageDefinition, RouteMatch } from './route_table';
import type { ShellBranches } from './shell_branches';

export type RouteKind = 'page' | 'shell' | 'sheet' | 'dialog' | 'menu' | 'barrier';

export interface RouteSpec<T> {
  readonly kind: RouteKind;
  readonly name: string | null;
  /** None: what `build` draws brings its own motion and reports its end. */
  readonly style: PageStyle | null;
  build(route: Route<T>): ReactNode;
  readonly page?: PageDefinition | null;
  readonly match?: RouteMatch | null;
  readonly shell?: ShellBranches | null;
  /** Stays above all that is pushed later, and only its opener can take it away. */
  readonly pinned?: boolean;
}

/** Says whether a system back may close the route now. */
export interface PopScope {
  readonly canPop: boolean;
  onRefused(): void;
}

/** What a route asks of the router that it lies in. */
export interface RouteOwner {
  close(route: Route, result: unknown): void;
  isTop(route: Route): boolean;
  isFirst(route: Route): boolean;
}

/** One page or overlay, from being pushed until it is gone. */
export class Route<T = unknown> {
  readonly kind: RouteKind;
  readonly name: string | null;
  readonly style: PageStyle | null;
  readonly page: PageDefinition | null;
  readonly shell: ShellBranches | null;
  readonly pinned: boolean;
  readonly popScopes = new Set<PopScope>();
  /** What the route was closed with; undefined when it went without a result. */
  readonly result: Promise<T | undefined>;
  private readonly ending: Ending<T>;
  /** Null for what was opened without a location. */
  match: RouteMatch | null;

  constructor(
    private readonly owner: RouteOwner,
    private readonly spec: RouteSpec<T>,
    readonly id: number,
  ) {
    this.kind = spec.kind;
    this.name = spec.name;
    this.style = spec.style;
    this.page = spec.page ?? null;
    this.match = spec.match ?? null;
    this.shell = spec.shell ?? null;
    this.pinned = spec.pinned ?? false;
    this.ending = createEnding();
    this.result = this.ending.promise;
  }

  get opaque(): boolean {
    return this.style?.opaque ?? false;
  }

  /** Whether the user deals with this route: nothing lies above it, and its branch shows. */
  get isTop(): boolean {
    return this.owner.isTop(this);
  }

  /** Whether there is something to go back to. */
  get canPop(): boolean {
    return !this.owner.isFirst(this);
  }

  /** Closes this route, wherever it lies; nothing happens when it is gone already or the first of its stack. */
  close(result?: T): void {
    this.owner.close(this, result);
  }

  /** For the router, when the route has left its stack. */
  finish(result: T | undefined): void {
    this.ending.settle(result);
  }

  draw(): ReactNode {
    return this.spec.build(this);
  }
}

interface Ending<T> {
  readonly promise: Promise<T | undefined>;
  settle(result: T | undefined): void;
}

function createEnding<T>(): Ending<T> {
  let settle: Ending<T>['settle'] = () => {};
  const promise = new Promise<T | undefined>((resolve) => {
    settle = resolve;
  });
  return { promise, settle };
}
