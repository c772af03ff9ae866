/*
 * Registers the shared home menu state that the shell's tab bar obeys.
 */
import { sl } from '#/toolkit/locator';
import { HomeMenuVisibility, homeMenuVisibilityToken } from './domain/home_menu_visibility';

export function initShellServices(): void {
  sl.registerLazySingleton(homeMenuVisibilityToken, () => new HomeMenuVisibility());
}
