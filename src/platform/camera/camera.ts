export type CameraPermission = 'granted' | 'denied' | 'undecided';

export interface CameraSession {
  /** To be set as the source of a video element. */
  readonly stream: MediaStream;
  readonly hasTorch: boolean;
  setTorch(on: boolean): Promise<void>;
  close(): void;
}

export interface Camera {
  permission(): Promise<CameraPermission>;
  /** Opens the back camera where there are several. Throws a `CameraError`. */
  open(): Promise<CameraSession>;
}

export interface ImagePicker {
  /** A picture that the person chose, or null when they chose none. */
  pick(): Promise<Blob | null>;
}

export class CameraError extends Error {
  override readonly name = 'CameraError';

  constructor(
    readonly reason: 'refused' | 'noCamera' | 'failed',
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
