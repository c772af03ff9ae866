import { ServerException } from '#/core/error/exceptions';

/** The proxy refused a request, or answered with something else. */
export class RampServerException extends ServerException {
  constructor(
    message: string,
    statusCode: number | null = null,
    /** The proxy's own word for the reason. */
    readonly code: string | null = null,
  ) {
    super(message, statusCode);
  }
}
