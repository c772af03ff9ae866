import { ServerException } from '#/core/error/exceptions';
import type { JsonObject } from '#/core/utils/json_object';

/** The bridge itself has refused, in its own words: no broken answer, and nothing on the way to it. */
export class BridgeServerException extends ServerException {
  constructor(
    message: string,
    statusCode: number | null,
    readonly payload: JsonObject | null = null,
  ) {
    super(message, statusCode);
  }
}

/** Whether the bridge won't do it, and says why. */
export function isBridgeRefusal(error: unknown): error is ServerException {
  return (
    error instanceof ServerException &&
    (error.statusCode === 400 || (error instanceof BridgeServerException && error.statusCode === 503))
  );
}
