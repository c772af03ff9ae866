import { registerAccent } from './coin_accent';
import { drawRipples } from './ripples';

/** What the theme's style sheets can't do alone. To be called once, when the page starts. */
export function startTheme(): void {
  registerAccent();
  drawRipples(document.body);
}
