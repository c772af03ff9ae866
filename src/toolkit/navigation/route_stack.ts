import type { NavigationObserver } from './navigation_observer';
import type { Route } from './route';
import type { RouteMatch } from './route_table';

/**
 * entering, shown: it is part of the stack.
 * leaving: gone from the stack, still on its way out of sight.
 * replaced: gone from the stack, drawn until the page that took its place has arrived.
 */
export type RoutePhase = 'entering' | 'shown' | 'leaving' | 'replaced';

/** What the view needs to know to draw one route. A new object whenever something in it changes. */
export interface RouteLayer {
  readonly route: Route;
  readonly phase: RoutePhase;
  readonly match: RouteMatch | null;
  /** False while an opaque page hides it. */
  readonly painted: boolean;
}

export interface StackHost {
  readonly observer: Required<Omit<NavigationObserver, 'didChangeTop'>>;
  /** Without a view nothing moves, and nobody would report the end of a motion. */
  readonly animates: () => boolean;
}

/** Routes above each other, the last one on top. */
export class RouteStack {
  #layers: readonly RouteLayer[] = [];

  constructor(private readonly host: StackHost) {}

  /** All that is drawn, from the lowest up. */
  get layers(): readonly RouteLayer[] {
    return this.#layers;
  }

  get routes(): readonly Route[] {
    return this.#layers.filter(isLive).map(({ route }) => route);
  }

  get top(): Route | null {
    return this.routes.at(-1) ?? null;
  }

  push(route: Route): void {
    const previous = this.top;
    this.insert(route);
    this.host.observer.didPush(route, previous);
  }

  pop(route: Route, result: unknown): void {
    const isTop = this.top === route;
    const previous = this.below(route);
    this.takeOut([route], result);
    if (isTop) {
      this.host.observer.didPop(route, previous);
    } else {
      this.host.observer.didRemove(route, previous);
    }
  }

  /** Puts a new route in the place of an old one and of all that lies above that. */
  replace(old: Route, route: Route): void {
    const above = this.routes.slice(this.routes.indexOf(old) + 1).filter(({ pinned }) => !pinned);
    this.removeAll(above);
    this.giveWay([old], route);
    this.host.observer.didReplace(route, old);
  }

  /** Leaves only this route, which may be one that is there already. */
  reset(route: Route): void {
    const others = this.routes.filter((other) => other !== route);
    if (this.routes.includes(route)) {
      this.removeAll(others);
      return;
    }
    const previous = others.map((other) => ({ other, previous: this.below(other) }));
    this.giveWay(others, route);
    for (const gone of previous.toReversed()) {
      this.host.observer.didRemove(gone.other, gone.previous);
    }
    this.host.observer.didPush(route, null);
  }

  /** Takes the current match of a route into what is drawn. */
  refresh(route: Route): void {
    this.update((layer) => (layer.route === route ? { ...layer, match: route.match } : layer));
  }

  /** The view's word that a route has arrived, or is out of sight. */
  endMotion(route: Route, phase: RoutePhase): void {
    const place = this.#layers.findIndex((layer) => layer.route === route && layer.phase === phase);
    if (place < 0) {
      return;
    }
    this.update((layer, index) => {
      if (index === place) {
        return phase === 'entering' ? { ...layer, phase: 'shown' } : null;
      }
      return index < place && layer.phase === 'replaced' ? null : layer;
    });
  }

  /** Ends all motions at once. */
  endMotions(): void {
    this.update((layer) => (isLive(layer) ? { ...layer, phase: 'shown' } : null));
  }

  private below(route: Route): Route | null {
    const { routes } = this;
    return routes[routes.indexOf(route) - 1] ?? null;
  }

  private insert(route: Route): void {
    const moves = this.host.animates() && this.#layers.length > 0 && route.style?.enter !== null;
    const layer: RouteLayer = {
      route,
      phase: moves ? 'entering' : 'shown',
      match: route.match,
      painted: true,
    };
    const pinned = route.pinned ? -1 : this.#layers.findIndex((other) => other.route.pinned);
    this.set(this.#layers.toSpliced(pinned < 0 ? this.#layers.length : pinned, 0, layer));
    if (!moves) {
      this.update((other) => (other.phase === 'replaced' ? null : other));
    }
  }

  private removeAll(routes: readonly Route[]): void {
    for (const route of routes.toReversed()) {
      const previous = this.below(route);
      this.takeOut([route], undefined);
      this.host.observer.didRemove(route, previous);
    }
  }

  private takeOut(routes: readonly Route[], result: unknown): void {
    this.update((layer) => {
      if (!routes.includes(layer.route)) {
        return layer.phase === 'replaced' ? null : layer;
      }
      const moves = this.host.animates() && layer.painted && layer.route.style?.exit !== null;
      return moves ? { ...layer, phase: 'leaving' } : null;
    });
    for (const route of routes) {
      finish(route, result);
    }
  }

  private giveWay(old: readonly Route[], route: Route): void {
    this.update((layer) => {
      if (!old.includes(layer.route)) {
        return layer;
      }
      return layer.painted && !layer.route.pinned ? { ...layer, phase: 'replaced' } : null;
    });
    this.insert(route);
    for (const gone of old) {
      finish(gone, undefined);
    }
  }

  private update(change: (layer: RouteLayer, index: number) => RouteLayer | null): void {
    this.set(this.#layers.map(change).filter((layer) => layer !== null));
  }

  private set(layers: readonly RouteLayer[]): void {
    let hidden = false;
    this.#layers = layers
      .toReversed()
      .map((layer) => {
        const painted = !hidden;
        hidden ||= layer.route.opaque && layer.phase === 'shown';
        return layer.painted === painted ? layer : { ...layer, painted };
      })
      .toReversed();
  }
}

function isLive({ phase }: RouteLayer): boolean {
  return phase === 'entering' || phase === 'shown';
}

/** The pages in a shell's branches go with it. */
function finish(route: Route, result: unknown): void {
  for (const inner of route.shell?.routes ?? []) {
    inner.finish(undefined);
  }
  route.finish(result);
}
