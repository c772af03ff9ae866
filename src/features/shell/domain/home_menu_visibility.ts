import { ValueNotifier } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';

/** While true, something else needs the lower edge of the screen and the tab bar makes room. */
export class HomeMenuVisibility extends ValueNotifier<boolean> {
  constructor() {
    super(false);
  }
}

export const homeMenuVisibilityToken = token<HomeMenuVisibility>('HomeMenuVisibility');
