/** What scrolls the element up and down. Null: nothing does. */
export function scrollerAround(element: Element | null): Element | null {
  let around = element?.parentElement ?? null;
  while (around && !/auto|scroll/.test(getComputedStyle(around).overflowY)) {
    around = around.parentElement;
  }
  return around;
}
