import type { ScreenControl } from './screen_control';

export class FakeScreenControl implements ScreenControl {
  portrait = false;
  edgeToEdge = false;
  /** Null while the system decides. */
  brightness: number | null = null;
  keepAwake = false;

  async lockPortrait(): Promise<void> {
    this.portrait = true;
  }

  async drawEdgeToEdge(): Promise<void> {
    this.edgeToEdge = true;
  }

  async setBrightness(level: number | null): Promise<void> {
    this.brightness = level;
  }

  async setKeepAwake(on: boolean): Promise<void> {
    this.keepAwake = on;
  }
}
