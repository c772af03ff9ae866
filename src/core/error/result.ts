import type { Failed as FailedOf, Result as ResultOf } from '#/toolkit/result';
import type { Failure } from './failures';

export { attempt, fail, ok, valueOr } from '#/toolkit/result';

export type Result<T> = ResultOf<T, Failure>;
export type Failed = FailedOf<Failure>;
