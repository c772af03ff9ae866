import type { Haptics } from './haptics';

/** Pulse lengths in milliseconds. */
const pulses = { light: 10, medium: 20, click: 5 };

export class WebHaptics implements Haptics {
  lightImpact(): void {
    vibrate(pulses.light);
  }

  mediumImpact(): void {
    vibrate(pulses.medium);
  }

  selectionClick(): void {
    vibrate(pulses.click);
  }
}

function vibrate(milliseconds: number): void {
  if ('vibrate' in navigator) {
    navigator.vibrate(milliseconds);
  }
}
