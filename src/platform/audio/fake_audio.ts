import type { Audio, AudioPlayer } from './audio';

export class FakeAudio implements Audio {
  readonly played: string[] = [];
  /** Thrown by the next plays, as when an asset is missing. */
  failure: Error | null = null;

  createPlayer(): AudioPlayer {
    return {
      play: async (asset) => {
        if (this.failure) {
          throw this.failure;
        }
        this.played.push(asset);
      },
      stop: async () => {},
    };
  }
}
