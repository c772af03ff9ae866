import type { Audio, AudioPlayer } from './audio';

export class WebAudio implements Audio {
  createPlayer(): AudioPlayer {
    const element = document.createElement('audio');
    return {
      async play(asset) {
        element.src = `/${asset}`;
        try {
          await element.play();
        } catch (error) {
          // Stopped or begun anew before it was heard is no failure.
          if (!(error instanceof DOMException && error.name === 'AbortError')) {
            throw error;
          }
        }
      },
      async stop() {
        element.pause();
      },
    };
  }
}
