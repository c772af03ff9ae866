/*
 * Opens the browser's camera as a session with a stream, a torch and a way to close it. `open`
 * takes the first video track of the stream and ties the torch and `close` to it, while a refused
 * or failed request becomes a `CameraError` with its reason. `permission` only queries the state,
 * so it brings up no prompt.
 */
import { type Camera, CameraError, type CameraPermission, type CameraSession } from './camera';

/** The torch is not yet in the standard's own list, so the language's types lack it. */
type TorchCapabilities = MediaTrackCapabilities & { readonly torch?: boolean };
type TorchConstraints = MediaTrackConstraintSet & { readonly torch: boolean };

export class WebCamera implements Camera {
  async permission(): Promise<CameraPermission> {
    const { state } = await navigator.permissions.query({ name: 'camera' });
    // "granted" and "denied" pass through unchanged.
    return state === 'prompt' ? 'undecided' : state;
  }

  async open(): Promise<CameraSession> {
    const stream = await openStream();
    const track = stream.getVideoTracks()[0];
    if (!track) {
      throw new CameraError('failed', 'The camera gave no picture.');
    }
    return {
      stream,
      hasTorch: (track.getCapabilities() as TorchCapabilities).torch === true,
      setTorch: (on) => track.applyConstraints({ advanced: [{ torch: on } as TorchConstraints] }),
      // Only video was requested, so stopping this track ends the capture.
      close: () => track.stop(),
    };
  }
}

async function openStream(): Promise<MediaStream> {
  try {
    return await navigator.mediaDevices.getUserMedia({
      // "ideal" still takes a front camera where it is the only one.
      video: { facingMode: { ideal: 'environment' }, width: { ideal: 1280 }, height: { ideal: 720 } },
    });
  } catch (error) {
    throw new CameraError(reasonOf(error), String(error), { cause: error });
  }
}

function reasonOf(error: unknown): CameraError['reason'] {
  // Errors of other kinds fall to the default, as does a `NotReadableError` from a camera that
  // can't be started: both give "failed".
  switch (error instanceof DOMException ? error.name : '') {
    case 'NotAllowedError':
      return 'refused';
    case 'NotFoundError':
      return 'noCamera';
    default:
      return 'failed';
  }
}
