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
  if (typeof value !== 'object' || value === null) {
    return null;
  }
  const { revision, captured, protected: isProtected } = value as Record<string, unknown>;
  if (!Number.isInteger(revision) || typeof captured !== 'boolean') {
    return null;
  }
  return { revision: Number(revision), isCaptured: captured, isProtected: isProtected === true };
}
