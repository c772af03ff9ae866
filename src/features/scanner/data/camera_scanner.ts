import { AppLogger } from '#/core/utils/logger';
import { type Camera, CameraError, type CameraSession } from '#/platform/camera/camera';
import type { Cancel } from '#/toolkit/cancel';
import { ChangeNotifier } from '#/toolkit/change_notifier';
import { delay } from '#/toolkit/timers';
import { CodeReader } from './code_reader';

const betweenDetectionsMs = 250;

/** The camera and what reads its codes. Opens the camera at once and holds it until `close`. */
export class CameraScanner extends ChangeNotifier {
  readonly #reader = new CodeReader();
  #session: CameraSession | null = null;
  #error: CameraError | null = null;
  #isTorchOn = false;
  #isClosed = false;

  constructor(camera: Camera) {
    super();
    void this.#open(camera);
  }

  /** Null until the camera has started. */
  get stream(): MediaStream | null {
    return this.#session?.stream ?? null;
  }

  /** Why there is no picture. */
  get error(): CameraError | null {
    return this.#error;
  }

  get hasTorch(): boolean {
    return this.#session?.hasTorch ?? false;
  }

  get isTorchOn(): boolean {
    return this.#isTorchOn;
  }

  async toggleTorch(): Promise<void> {
    const on = !this.#isTorchOn;
    try {
      await this.#session?.setTorch(on);
      this.#isTorchOn = on;
      this.notifyListeners();
    } catch (error) {
      AppLogger.w(`Scanner: torch not switched: ${error}`);
    }
  }

  /** Reports the first code that the camera sees, again and again until it is cancelled. */
  watch(video: HTMLVideoElement, onCode: (text: string) => void): Cancel {
    let isCancelled = false;
    const run = async () => {
      while (!isCancelled) {
        const pause = delay(betweenDetectionsMs);
        // Before the first frame there is nothing to read.
        const hasPicture = video.readyState >= video.HAVE_CURRENT_DATA;
        const text = hasPicture ? await this.#reader.read(await createImageBitmap(video)) : null;
        if (text && !isCancelled) {
          onCode(text);
        }
        await pause;
      }
    };
    run().catch((error) => !isCancelled && this.#fail(error));
    return () => {
      isCancelled = true;
    };
  }

  async readPhoto(photo: Blob): Promise<string | null> {
    return this.#reader.read(await createImageBitmap(photo));
  }

  close(): void {
    this.#isClosed = true;
    this.#session?.close();
    this.#reader.close();
  }

  async #open(camera: Camera): Promise<void> {
    try {
      const session = await camera.open();
      // The page may have been left while the person was asked for the camera.
      if (this.#isClosed) {
        session.close();
        return;
      }
      this.#session = session;
      this.notifyListeners();
    } catch (error) {
      this.#fail(error);
    }
  }

  #fail(error: unknown): void {
    AppLogger.w(`Scanner: no camera: ${error}`);
    this.#session?.close();
    this.#session = null;
    this.#error =
      error instanceof CameraError ? error : new CameraError('failed', String(error), { cause: error });
    this.notifyListeners();
  }
}
