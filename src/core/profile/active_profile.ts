import { ChangeNotifier, type ValueListenable, ValueNotifier } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';
import { ProfileId } from './profile_id';

/**
 * Which profile is loaded. While a change runs, `id` is already the new one when `generation` has yet to rise. Work
 * that waits for something takes both before and drops its result when either has moved, so that a late answer of
 * one profile never gets into another:
 *
 *     const { id, generation } = activeProfile;
 *     const page = await fetchPage();
 *     if (activeProfile.id !== id || activeProfile.generation !== generation) {
 *       return;
 *     }
 */
export class ActiveProfile extends ChangeNotifier {
  id: ProfileId = ProfileId.real;
  #generation = 0;
  readonly #changing = new ValueNotifier(false);

  get generation(): number {
    return this.#generation;
  }

  get changing(): boolean {
    return this.#changing.value;
  }

  /** For work that a change would otherwise have to wait for. */
  get changingNow(): ValueListenable<boolean> {
    return this.#changing;
  }

  get isDecoy(): boolean {
    return !ProfileId.isReal(this.id);
  }

  beginChange(): void {
    this.#changing.value = true;
  }

  endChange(): void {
    this.#changing.value = false;
  }

  publish(): void {
    this.#generation += 1;
    this.notifyListeners();
  }
}

export const activeProfileToken = token<ActiveProfile>('ActiveProfile');
