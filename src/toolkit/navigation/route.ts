import type { ReactNode } from 'react';
import type { PageStyle } from './page_style';
import type { RouteLocation } from './route_location';
import type { Shell } from './shell';

export interface RouteSpec<T> {
  /** A barrier stays above all that is pushed later, and only its opener can take it away. */
  readonly kind: 'page' | 'overlay' | 'barrier';
  readonly name: string;
  /** Left out when what `build` draws moves by itself (`useRouteMotion`). */
  readonly style?: PageStyle;
  build(route: Route<T>): ReactNode;
  readonly location?: RouteLocation;
  readonly shell?: Shell<Route>;
}

/** Says whether a system back may close the route now. */
export interface PopScope {
  readonly canPop: boolean;
  onRefused(): void;
}

/** What a route asks of the router that it lies in. */
export interface RouteOwner {
  close(route: Route, result: unknown): void;
  canClose(route: Route): boolean;
  isTop(route: Route): boolean;
}

let lastId = 0;

/** One page or overlay, from being pushed until it is gone. `T` is what it can be closed with. */
export class Route<T = unknown> {
  readonly id: number;
  readonly popScopes = new Set<PopScope>();
  readonly #owner: RouteOwner;
  readonly #ending = Promise.withResolvers<unknown>();

  constructor(
    owner: RouteOwner,
    readonly spec: RouteSpec<T>,
  ) {
    lastId += 1;
    this.id = lastId;
    this.#owner = owner;
  }

  /** What the route was closed with; null when it went without a result. */
  get result(): Promise<T | null> {
    return this.#ending.promise as Promise<T | null>;
  }

  /** Whether the user deals with this route: nothing lies above it, and its branch shows. */
  get isTop(): boolean {
    return this.#owner.isTop(this);
  }

  /** Whether there is something to go back to. */
  get canPop(): boolean {
    return this.#owner.canClose(this);
  }

  /** Closes this route, wherever it lies. Nothing happens when it is gone already or there is nothing below. */
  close(result: T | null = null): void {
    this.#owner.close(this, result);
  }

  /** For the router, when the route is gone. The first result counts. */
  finish(result: T | null): void {
    this.#ending.resolve(result);
  }
}
