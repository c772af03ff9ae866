import type { Page } from 'playwright-core';

interface LayoutShift extends PerformanceEntry {
  readonly sources: readonly { readonly node: Node | null; readonly currentRect: DOMRect }[];
}

/** What the browser has seen jump since the page was opened. What glides to its new place isn't among it. */
export function findJumps(page: Page): Promise<readonly string[]> {
  return page.evaluate(() => {
    const observer = new PerformanceObserver(() => {});
    observer.observe({ type: 'layout-shift', buffered: true });
    const sources = (observer.takeRecords() as LayoutShift[]).flatMap((shift) => shift.sources);
    return sources.map(({ node, currentRect: { x, y } }) => `${node?.textContent} to ${x}, ${y}`);
  });
}
