import type { Route } from './route';

/** One route as it is drawn. Routes that have ended are drawn until they are out of sight. */
export interface Layer {
  readonly route: Route;
  /**
   * - entering, shown: it is part of the router's stack
   * - leaving: it moves out of sight
   * - replaced: it rests until the page that took its place has arrived above it
   */
  readonly phase: 'entering' | 'shown' | 'leaving' | 'replaced';
}

/** The layers after the router's routes have changed. */
export function followRoutes(layers: readonly Layer[], routes: readonly Route[]): readonly Layer[] {
  const next = routes.map(
    (route): Layer =>
      layers.find((layer) => layer.route === route) ?? {
        route,
        phase: layers.length > 0 && route.spec.style?.enter !== null ? 'entering' : 'shown',
      },
  );
  for (const [index, layer] of layers.entries()) {
    if (!routes.includes(layer.route)) {
      const below = layers[index - 1]?.route;
      next.splice(next.findIndex(({ route }) => route === below) + 1, 0, layer);
    }
  }
  const isLive = ({ route }: Layer) => routes.includes(route);
  return withoutHidden(
    next.flatMap((layer, index) => {
      if (isLive(layer) || layer.phase === 'leaving') {
        return layer;
      }
      const isCovered = next
        .slice(index + 1)
        .some((above) => isLive(above) && above.phase === 'entering' && isOpaque(above));
      if (isCovered) {
        return { ...layer, phase: 'replaced' };
      }
      const isAtRest = layer.phase === 'replaced' || layer.route.spec.style?.exit === null;
      return isAtRest ? [] : { ...layer, phase: 'leaving' };
    }),
  );
}

/** The layers after one of them has arrived or is out of sight. */
export function endMotion(layers: readonly Layer[], route: Route): readonly Layer[] {
  return withoutHidden(
    layers.flatMap((layer) => {
      if (layer.route !== route) {
        return layer;
      }
      return layer.phase === 'entering' ? { route, phase: 'shown' } : [];
    }),
  );
}

/** The place of the lowest layer that can be seen: a page that has arrived hides all below it. */
export function lowestSeen(layers: readonly Layer[]): number {
  return Math.max(
    0,
    layers.findLastIndex((layer) => layer.phase === 'shown' && isOpaque(layer)),
  );
}

function withoutHidden(layers: readonly Layer[]): readonly Layer[] {
  const lowest = lowestSeen(layers);
  return layers.filter(({ phase }, index) => index >= lowest || phase === 'entering' || phase === 'shown');
}

function isOpaque({ route }: Layer): boolean {
  return route.spec.style?.opaque ?? false;
}
