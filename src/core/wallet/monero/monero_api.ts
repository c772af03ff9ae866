import type { MoneroCalls } from '#/platform/engines/monero_calls';
import type { EngineApi } from '../engine/engine_api';

export type MoneroApi = EngineApi<MoneroCalls>;
