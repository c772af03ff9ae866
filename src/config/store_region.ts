import { settings } from '#/core/preferences/settings';
import type { AppPreferences } from '#/core/preferences/stored_keys';
import type { ProfileBound } from '#/core/profile_bound/profile_bound';
import { AppLogger } from '#/core/utils/logger';

/** Some store regions don't allow exchange features. Decided once, before the root view is shown. */
export class StoreRegion implements ProfileBound {
  static #exchangeFeaturesHidden = false;
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** Once true, it stays so until the app starts again, or another profile loads. */
  static get exchangeFeaturesHidden(): boolean {
    return StoreRegion.#exchangeFeaturesHidden;
  }

  /** Shows testers the app as the United Kingdom's store has it, from the next start on. */
  static ukPreview(preferences: AppPreferences): boolean {
    return settings.previewsUk.read(preferences);
  }

  static setUkPreview(preferences: AppPreferences, on: boolean): Promise<void> {
    const { previewsUk } = settings;
    return on ? previewsUk.write(preferences, true) : preferences.remove(previewsUk.key);
  }

  /** Whoever switches the preview on behind a duress PIN takes nothing from the owner. */
  resetForProfile(): Promise<void> {
    StoreRegion.#exchangeFeaturesHidden = false;
    return this.load();
  }

  async load(): Promise<void> {
    const { restrict, reason } = this.#decide();
    if (restrict) {
      this.#restrict(reason);
    } else {
      AppLogger.i(`Region check: exchange features offered (${reason})`);
    }
  }

  /** There is no store account here whose region could be asked. */
  #decide(): { restrict: boolean; reason: string } {
    return StoreRegion.ukPreview(this.#preferences)
      ? { restrict: true, reason: 'UK preview switch' }
      : { restrict: false, reason: 'no App Store account on this platform' };
  }

  #restrict(reason: string): void {
    if (!StoreRegion.#exchangeFeaturesHidden) {
      StoreRegion.#exchangeFeaturesHidden = true;
      AppLogger.i(`Region check: exchange features hidden (${reason})`);
    }
  }
}
