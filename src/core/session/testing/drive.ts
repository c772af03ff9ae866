import { vi } from 'vitest';
import type { FakeClock } from '#/platform/clock/fake_clock';

/** Lets time pass for state holders over a device in memory, with fake timers. */
export function drive(clock: FakeClock) {
  const pass = async (milliseconds = 0) => {
    clock.advance(milliseconds);
    await vi.advanceTimersByTimeAsync(milliseconds);
  };
  return {
    pass,
    /** One after the other, each with all that needs no time. */
    async send<Event>(
      holder: { add(event: Event): void },
      ...events: readonly NoInfer<Event>[]
    ): Promise<void> {
      for (const event of events) {
        holder.add(event);
        await pass();
      }
    },
  };
}
