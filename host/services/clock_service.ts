import { uptime } from 'node:os';
import type { ClockHost, ClockReading } from '#/platform/clock/clock_host';
import type { HostEnvironment, HostService, PageSession } from './host_service';

/** Both in milliseconds. */
export interface MachineClocks {
  /** Counts the machine's sleep, but in steps of up to a second (macOS). */
  uptime(): number;
  /** Fine steps, but on Linux and macOS it may stand still while the machine sleeps. */
  running(): number;
}

const machineClocks: MachineClocks = {
  uptime: () => uptime() * 1000,
  running: () => performance.now(),
};

/** More than the coarse clock's steps can make up. */
const shortestSleep = 1_500;

export function createClockService(
  environment: HostEnvironment,
  clocks: MachineClocks = machineClocks,
): HostService<ClockHost> {
  const elapsed = elapsedWithSleep(clocks);
  const pages = new Set<PageSession>();
  let advanced = 0;
  let wallShift = 0;
  const read = (): ClockReading => ({ elapsed: elapsed() + advanced, wallShift });
  const tellPages = () => {
    for (const page of pages) {
      page.emit('clock.changed', read());
    }
  };

  environment.controls.on('clock.advance', (value) => {
    const milliseconds = asNumber(value);
    if (milliseconds < 0) {
      throw new RangeError('"clock.advance" only moves forward; "clock.set_wall" moves the wall clock back.');
    }
    advanced += milliseconds;
    wallShift += milliseconds;
    tellPages();
  });
  environment.controls.on('clock.set_wall', (value) => {
    wallShift += asNumber(value);
    tellPages();
  });

  return {
    connect(page) {
      pages.add(page);
      page.onEnd(() => void pages.delete(page));
      return { read: async () => read() };
    },
  };
}

/** The fine clock, moved on by whatever the coarse one says it slept through. */
function elapsedWithSleep(clocks: MachineClocks): () => number {
  const lead = () => clocks.uptime() - clocks.running();
  const leadAtStart = lead();
  let slept = 0;
  return () => {
    const missed = lead() - leadAtStart;
    if (missed - slept >= shortestSleep) {
      slept = missed;
    }
    return clocks.running() + slept;
  };
}

function asNumber(value: unknown): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) {
    throw new TypeError('The clock is moved by a number of milliseconds.');
  }
  return value;
}
