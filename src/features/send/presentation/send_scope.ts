import type { StateScope } from '#/core/session/session_bloc';
import type { SendState } from './send_state';

export type SendScope = StateScope<SendState>;
