import type { Cancel } from '#/toolkit/cancel';

/**
 * - `resumed`: in front, and it has the keyboard.
 * - `inactive`: still seen, but something else has the keyboard (another window, the system's own prompt).
 * - `hidden`, `paused`: out of sight; the two always come together.
 * - `detached`: the app is ending. Nothing comes after it.
 */
export type LifecycleState = 'resumed' | 'inactive' | 'hidden' | 'paused' | 'detached';

/**
 * The way to another state passes through all states between the two, in this order and back again.
 *
 * A paused app may be throttled or frozen: its timers fire late, by a minute or by hours, and the host's answers
 * wait until it runs again. What must hold after a certain time is therefore judged on `resumed` by
 * `DeviceClock.elapsed`, which is right by then, and never left to a timer alone.
 */
export interface AppLifecycle {
  readonly state: LifecycleState;
  observe(observer: (state: LifecycleState) => void): Cancel;
}
