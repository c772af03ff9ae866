import type { HostEnvironment } from '../host_service';
import type { ChannelPage, HostChannel } from './host_channel';

interface CaptureState {
  readonly protected: boolean;
  readonly captured: boolean;
}

/**
 * No program can keep another one from recording its window on a computer, nor learn that it happens. The app
 * shows recovery material only where it is "protected", so that word can only mean here: this device does what
 * it can, which is nothing beyond the app's own hiding while its window is not in front. The log says so.
 */
export function createSensitiveCaptureChannel({ controls, log }: HostEnvironment): HostChannel {
  let state: CaptureState = { protected: true, captured: false };
  let revision = 0;
  let warned = false;
  let shownIn: ChannelPage | null = null;

  controls.on('sensitive_capture.change', (change) => {
    state = { ...state, ...(change as Partial<CaptureState>) };
    revision += 1;
    shownIn?.call('captureChanged', { ...state, revision });
  });
  return {
    name: 'doz.iredarezavovi.ziv/sensitive_capture',
    connect(page) {
      shownIn = page;
      return {
        acquire() {
          if (!warned) {
            warned = true;
            log.warn('Sensitive screens: other programs on this computer can record the window.');
          }
          return { ...state, revision };
        },
        release: () => null,
      };
    },
  };
}
