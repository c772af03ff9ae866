import { type Camera, CameraError } from '#/platform/camera/camera';

/** Whether the app itself may use the camera. Asks the person who hasn't decided yet; "blocked" needs other settings. */
export async function cameraAccess(
  camera: Camera,
  isCurrent: () => boolean,
): Promise<'granted' | 'blocked' | 'denied'> {
  let permission = await camera.permission();
  if (isCurrent() && permission === 'undecided') {
    await askFor(camera);
    permission = await camera.permission();
  }
  if (!isCurrent()) {
    return 'denied';
  }
  return permission === 'undecided' ? 'denied' : permission === 'denied' ? 'blocked' : 'granted';
}

/** The system asks when somebody opens the camera, and the page needs it free again. */
async function askFor(camera: Camera): Promise<void> {
  try {
    const session = await camera.open();
    session.close();
  } catch (error) {
    if (!(error instanceof CameraError)) {
      throw error;
    }
  }
}
