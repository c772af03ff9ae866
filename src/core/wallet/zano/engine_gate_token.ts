import { token } from '#/toolkit/locator';
import type { EngineGate } from './engine_gate';

/** Apart from the class: who only asks whether the engine is idle needn't load it. */
export const engineGateToken = token<EngineGate>('EngineGate');
