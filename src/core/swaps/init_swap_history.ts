import { sl } from '#/toolkit/locator';
import { preferencesToken } from '../profile/profile_preferences';
import { SwapHistoryStore, swapHistoryStoreToken } from './swap_history_store';

/** Everyone who uses the history of swaps calls it with `sl.registerOnce`. */
export function initSwapHistory(): void {
  sl.registerLazySingleton(swapHistoryStoreToken, () => new SwapHistoryStore(sl.get(preferencesToken)));
}
