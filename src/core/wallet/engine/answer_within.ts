import { withTimeLimit } from '#/toolkit/timers';

export class EngineTimeoutException extends Error {
  override readonly name = 'EngineTimeoutException';
}

/** What the engine answers, or an `EngineTimeoutException`. The call itself goes on. */
export function answerWithin<T>(call: Promise<T>, limitMs: number): Promise<T> {
  return withTimeLimit(call, limitMs, () => {
    throw new EngineTimeoutException(`no answer after ${formatLimit(limitMs)}`);
  });
}

/** 20 seconds read "0:00:20.000000". */
export function formatLimit(limitMs: number): string {
  const twoDigits = (value: number) => `${Math.trunc(value) % 60}`.padStart(2, '0');
  const seconds = limitMs / 1000;
  const microseconds = `${(limitMs % 1000) * 1000}`.padStart(6, '0');
  return `${Math.trunc(seconds / 3600)}:${twoDigits(seconds / 60)}:${twoDigits(seconds)}.${microseconds}`;
}
