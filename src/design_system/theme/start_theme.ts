import { registerAccent } from './coin_accent';
import { giveTouchFeedback } from './touch_feedback';

/** What the theme's style sheets can't do alone. To be called once, when the page starts. */
export function startTheme(): void {
  registerAccent();
  giveTouchFeedback(document.body);
  // Or the first texts would be drawn in another typeface for a moment.
  document.fonts.load(getComputedStyle(document.body).font).catch(() => {});
}
