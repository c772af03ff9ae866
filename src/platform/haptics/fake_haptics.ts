import type { Haptics } from './haptics';

export class FakeHaptics implements Haptics {
  readonly felt: Array<keyof Haptics> = [];

  lightImpact(): void {
    this.felt.push('lightImpact');
  }

  mediumImpact(): void {
    this.felt.push('mediumImpact');
  }

  selectionClick(): void {
    this.felt.push('selectionClick');
  }
}
