/** As the `ref` of a view that takes the place of the one that had the focus: keys go on working there. */
export function takeFocus(view: HTMLElement | null): void {
  view?.focus({ preventScroll: true });
  if (view?.matches(':focus-visible')) {
    view.scrollIntoView({ block: 'nearest' }); // Who looks for it with keys sees where they are.
  }
}
