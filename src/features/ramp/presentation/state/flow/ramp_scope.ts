/*
 * Fixes the state type that the flow classes read and change.
 */
import type { StateScope } from '#/core/session/session_bloc';
import type { RampState } from '../ramp_state';

export type RampScope = StateScope<RampState>;
