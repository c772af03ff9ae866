/*
 * Fixes the general state scope to the home's state, so that code which reads or changes that
 * state shares one type.
 */
import type { StateScope } from '#/core/session/session_bloc';
import type { WalletHomeState } from './wallet_home_state';

export type HomeScope = StateScope<WalletHomeState>;
