import type { Cancel } from '../cancel';

export type LifecycleState = 'resumed' | 'inactive' | 'hidden' | 'paused' | 'detached';

export interface AppLifecycle {
  readonly state: LifecycleState;
  observe(observer: (state: LifecycleState) => void): Cancel;
}
