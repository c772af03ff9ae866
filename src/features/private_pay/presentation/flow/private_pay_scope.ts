/*
 * Gives the flow's helpers one name for the scope through which they read and change the payment's
 * state.
 */
import type { StateScope } from '#/core/session/session_bloc';
import type { PrivatePayState } from '../private_pay_state';

export type PrivatePayScope = StateScope<PrivatePayState>;
