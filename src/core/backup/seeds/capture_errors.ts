import {
  EngineBusyException,
  RpcException,
  WalletClosedException,
  WalletSyncingException,
} from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import { SeedRecordException } from '../format/backup_exceptions';
import { SeedCaptureFailed } from './seed_capture_result';

export const stillRecovering = new SeedCaptureFailed({
  message: 'The wallet is still recovering its history; try again when it finishes',
  transient: true,
});

/** Whether reading the phrase may go well later. */
export function isTransientCaptureError(error: unknown): boolean {
  return (
    error instanceof WalletSyncingException ||
    error instanceof EngineBusyException ||
    error instanceof WalletClosedException ||
    (error instanceof RpcException && error.message.endsWith(': BUSY'))
  );
}

/** Only the type of an error: the texts of engines and key libraries may quote the phrase. */
export function describeCaptureError(error: unknown): string {
  // These texts are our own.
  return error instanceof SeedRecordException ? `record invalid: ${error.message}` : errorType(error);
}

export function captureFailure(error: unknown, what = ''): SeedCaptureFailed {
  return new SeedCaptureFailed({
    message: what + describeCaptureError(error),
    transient: isTransientCaptureError(error),
  });
}
