import type { ZcashCalls } from '#/platform/engines/zcash_calls';
import type { EngineApi } from '../engine/engine_api';

export type ZcashApi = EngineApi<ZcashCalls>;
