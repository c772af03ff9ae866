import type { Failure } from '#/core/error/failures';
import { RampNotice, type RampNoticeKind } from '../ramp_fields';

/** Makes each notice another one than the last, so that the same is also said twice. */
export class RampNotices {
  #serial = 0;

  /** About an asset with this ticker. */
  say(kind: Exclude<RampNoticeKind, 'failure'>, ticker: string): RampNotice {
    return this.#next(kind, null, ticker);
  }

  fail(failure: Failure): RampNotice {
    return this.#next('failure', failure, null);
  }

  #next(kind: RampNoticeKind, failure: Failure | null, value: string | null): RampNotice {
    this.#serial += 1;
    return new RampNotice({ kind, serial: this.#serial, failure, value });
  }
}
