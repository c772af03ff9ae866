import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';

/** Shows a message in place of the present one, unless the view that it speaks for has gone. */
export function replaceSnackBar(view: Element, message: string): void {
  if (view.isConnected) {
    sl.get(snackBarsToken).replace(message);
  }
}
