/*
 * Plays the camera and the image picker from fields that a test sets beforehand. `open` counts a
 * session and its `close` takes it off again, so `openSessions` shows whether a screen has let go
 * of the camera.
 */
import {
  type Camera,
  CameraError,
  type CameraPermission,
  type CameraSession,
  type ImagePicker,
} from './camera';

export class FakeCamera implements Camera {
  state: CameraPermission = 'granted';
  /** What `open` gives: a session over this stream, or its failure. */
  source: MediaStream | CameraError;
  hasTorch = false;
  torchOn = false;
  openSessions = 0;

  constructor(source: MediaStream | CameraError = new CameraError('noCamera', 'There is no camera.')) {
    this.source = source;
  }

  async permission(): Promise<CameraPermission> {
    return this.state;
  }

  async open(): Promise<CameraSession> {
    // Only `source` decides here: with `state` at "denied" and a stream as the source, it still
    // opens.
    if (this.source instanceof Error) {
      throw this.source;
    }
    this.openSessions += 1;
    return {
      stream: this.source,
      hasTorch: this.hasTorch,
      setTorch: async (on) => {
        this.torchOn = on;
      },
      close: () => {
        this.openSessions -= 1;
      },
    };
  }
}

export class FakeImagePicker implements ImagePicker {
  image: Blob | null = null;

  async pick(): Promise<Blob | null> {
    return this.image;
  }
}
