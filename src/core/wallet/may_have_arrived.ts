import { HttpFailure, isUnsent } from '#/platform/http/http_client';

/** Whether a node may have acted on a request that failed. It has not when it refused it, or never got it. */
export function mayHaveArrived(error: unknown): boolean {
  if (!(error instanceof HttpFailure)) {
    return true;
  }
  return error.status === null ? !isUnsent(error) : error.status >= 500;
}
