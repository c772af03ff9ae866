import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';

/** The same text is said again only when something else stood there in between. */
const silenceMs = 100;
/** Longer than it takes to say it. Whoever reads through the page later mustn't come upon old news. */
const newsMs = 5_000;

let region: HTMLElement | null = null;
let cancel: Cancel = () => {};

/**
 * For screen readers alone, as `Spoken` is: says what has just happened where the view that knows of it is gone by then, or has
 * no place for it.
 */
export function speak(text: string): void {
  region ??= document.createElement('span');
  region.style.cssText = 'position:fixed;width:1px;height:1px;overflow:clip;opacity:0;pointer-events:none';
  region.role = 'status';
  const show = (shown: string) => {
    if (region) {
      region.textContent = shown;
    }
  };
  show('');
  document.body.append(region);
  cancel();
  cancel = startTimer(silenceMs, () => {
    show(text);
    cancel = startTimer(newsMs, () => show(''));
  });
}
