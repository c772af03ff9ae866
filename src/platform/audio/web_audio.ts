import type { Audio, AudioPlayer } from './audio';

/** The browser plays nothing before the first tap; it then leaves the request waiting instead of refusing. */
const startLimit = 1_000;

/** Sounds are decoded once and then start without delay. Nothing is loaded before the first one plays. */
export class WebAudio implements Audio {
  readonly #sounds = new Map<string, Promise<AudioBuffer>>();
  #context: AudioContext | null = null;

  createPlayer(): AudioPlayer {
    let source: AudioBufferSourceNode | null = null;
    // Also tells a play that is still loading that it was overtaken.
    let turn = 0;
    const stop = () => {
      turn += 1;
      source?.stop();
      source = null;
    };
    return {
      play: async (asset) => {
        stop();
        const own = turn;
        const context = this.#running();
        const [sound] = await Promise.all([this.#load(asset), started(context)]);
        if (own !== turn) {
          return;
        }
        source = new AudioBufferSourceNode(context, { buffer: sound });
        source.connect(context.destination);
        source.start();
      },
      stop: async () => stop(),
    };
  }

  #running(): AudioContext {
    this.#context ??= new AudioContext({ latencyHint: 'interactive' });
    return this.#context;
  }

  #load(asset: string): Promise<AudioBuffer> {
    let sound = this.#sounds.get(asset);
    if (!sound) {
      sound = this.#fetch(asset);
      this.#sounds.set(asset, sound);
      // A failure must not be remembered: the next play tries again.
      sound.catch(() => this.#sounds.delete(asset));
    }
    return sound;
  }

  async #fetch(asset: string): Promise<AudioBuffer> {
    const response = await fetch(`/${asset}`);
    if (!response.ok) {
      throw new Error(`No sound "${asset}" (${response.status})`);
    }
    return this.#running().decodeAudioData(await response.arrayBuffer());
  }
}

async function started(context: AudioContext): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(
      () => reject(new Error('The browser does not let the app play sounds yet.')),
      startLimit,
    );
  });
  try {
    await Promise.race([context.resume(), limit]);
  } finally {
    clearTimeout(timer);
  }
}
