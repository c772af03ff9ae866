/*
 * Plays changes of the route stack and ends of motions through `followRoutes` and `endMotion`, and
 * compares the layers that remain with a line of text, the lowest layer first. `draw` begins
 * without layers and hands the result of each step to the next, so a row of the table reads as a
 * history.
 */
import { expect, test } from 'vitest';
import { endMotion, followRoutes, type Layer, lowestSeen } from './layers';
import { inPlaceStyle, pushStyle } from './page_style';
import { Route } from './route';

/**
 * The layer functions read only a route's identity and its `spec`, so an owner that does nothing
 * is enough.
 */
const owner = { close() {}, canClose: () => true, isTop: () => true };
const page = (name: string, style = pushStyle) =>
  new Route(owner, { kind: 'page', name, style, build: () => null });
const [a, b, c, inPlace] = [page('a'), page('b'), page('c'), page('inPlace', inPlaceStyle)];
/**
 * Having no style, it still comes and goes with motion, since only null means none, and it isn't
 * opaque.
 */
const sheet = new Route(owner, { kind: 'overlay', name: 'sheet', build: () => null });

/** Applies one change after the other: a list of routes is the new stack, a single route has ended its motion. */
function draw(...steps: readonly (readonly Route[] | Route)[]): string {
  let layers: readonly Layer[] = [];
  for (const step of steps) {
    layers = step instanceof Route ? endMotion(layers, step) : followRoutes(layers, step);
  }
  const lowest = lowestSeen(layers);
  // A covered page keeps its layer as long as it is in the stack, so its phase alone wouldn't show
  // that it is out of sight.
  return layers
    .map(({ route, phase }, index) => `${route.spec.name} ${index < lowest ? 'hidden' : phase}`)
    .join(', ');
}

// Where the new page is closed early, `b` rests as `replaced` below the entering `c`. Back at
// `[a]` nothing that enters covers it, so it is dropped while `c` leaves.
test.each([
  ['the first page is there at once', [[a]], 'a shown'],
  ['a page comes in over the old one', [[a], [a, b]], 'a shown, b entering'],
  ['and hides it when it has arrived', [[a], [a, b], b], 'a hidden, b shown'],
  ['a closed page goes', [[a], [a, b], b, [a]], 'a shown, b leaving'],
  ['until it is out of sight', [[a], [a, b], b, [a], b], 'a shown'],
  ['one that was hidden goes unseen', [[a], [a, b], b, [a, b, c], c, [a, c]], 'a hidden, c shown'],
  ['a replaced page rests until the new one has arrived', [[a], [b]], 'a replaced, b entering'],
  ['then it is gone', [[a], [b], b], 'b shown'],
  [
    'a replaced page doesn’t come back when the new one is closed early',
    [[a], [a, b], b, [a, c], [a]],
    'a shown, c leaving',
  ],
  ['a sheet leaves the page below in sight', [[a], [a, sheet], sheet], 'a shown, sheet shown'],
  [
    'a sheet goes while the next overlay comes',
    [[a], [a, sheet], [a, inPlace]],
    'a shown, sheet leaving, inPlace shown',
  ],
  ['a page without motion comes and goes at once', [[a], [a, inPlace], [a]], 'a shown'],
])('%s', (_, steps, drawn) => {
  expect(draw(...steps)).toBe(drawn);
});
