import type { MethodChannel } from '#/platform/channels/channels';
import type { Device } from '#/platform/device';
import { token } from '#/toolkit/locator';
import { settings } from '../preferences/settings';
import type { AppPreferences } from '../preferences/stored_keys';

/** Of haptics closer together than this the first one wins. */
const shortestGapMs = 40;

/** The haptics that the user can switch off. */
export class HapticsController {
  readonly #preferences: AppPreferences;
  readonly #device: Pick<Device, 'haptics' | 'clock'>;
  readonly #channel: MethodChannel;
  #lastTime = Number.NEGATIVE_INFINITY;

  constructor(preferences: AppPreferences, device: Pick<Device, 'channels' | 'haptics' | 'clock'>) {
    this.#preferences = preferences;
    this.#device = device;
    this.#channel = device.channels.channel('doz.iredarezavovi.ziv/haptics');
  }

  get enabled(): boolean {
    return settings.haptics.read(this.#preferences);
  }

  async setEnabled(enabled: boolean): Promise<void> {
    if (enabled === this.enabled) {
      return;
    }
    const stored = settings.haptics.write(this.#preferences, enabled);
    if (enabled) {
      this.tap();
    }
    await stored;
  }

  tap(): void {
    this.#fire('tap', () => this.#device.haptics.lightImpact());
  }

  selection(): void {
    this.#fire('selection', () => this.#device.haptics.selectionClick());
  }

  success(): void {
    this.#fire('success', () => this.#device.haptics.mediumImpact());
  }

  #fire(kind: 'tap' | 'selection' | 'success', fallback: () => void): void {
    const now = this.#device.clock.elapsed();
    if (!this.enabled || now - this.#lastTime < shortestGapMs) {
      return;
    }
    this.#lastTime = now;
    this.#channel.invoke('vibrate', kind).catch(fallback);
  }
}

export const hapticsControllerToken = token<HapticsController>('HapticsController');
