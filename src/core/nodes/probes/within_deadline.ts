import { withTimeLimit } from '#/toolkit/timers';

export class ProbeTimeoutException extends Error {
  override readonly name = 'ProbeTimeoutException';
}

/** What `work` gives, or a `ProbeTimeoutException` when that takes longer than so many milliseconds. */
export function withinDeadline<T>(
  work: Promise<T>,
  deadline: number | null,
  onTimeout: () => void = () => {},
): Promise<T> {
  if (deadline === null) {
    return work;
  }
  return withTimeLimit(work, deadline, () => {
    onTimeout();
    throw new ProbeTimeoutException(`no answer within ${Math.trunc(deadline)} ms`);
  });
}
