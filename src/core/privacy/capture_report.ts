import { isJsonObject } from '../utils/json_object';

/** What the device knows about its window. */
export interface CaptureReport {
  /** Rises with each change. */
  readonly revision: number;
  /** The screen is being recorded, shared or mirrored. */
  readonly isCaptured: boolean;
  /** The window is kept out of recordings. */
  readonly isProtected: boolean;
}

/** Null for anything that is not a report. */
export function readCaptureReport(value: unknown): CaptureReport | null {
  if (!isJsonObject(value)) {
    return null;
  }
  const { revision, captured, protected: isProtected } = value;
  if (!Number.isInteger(revision) || typeof captured !== 'boolean') {
    return null;
  }
  return { revision: Number(revision), isCaptured: captured, isProtected: isProtected === true };
}
