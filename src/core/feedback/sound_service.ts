import type { Audio, AudioPlayer } from '#/platform/audio/audio';
import { token } from '#/toolkit/locator';
import { AppLogger } from '../utils/logger';

/** The short sounds of money that leaves or arrives. A sound that can't be played is no failure. */
export class SoundService {
  readonly #audio: Audio;
  /** By asset, each made for its first sound. */
  readonly #players = new Map<string, AudioPlayer>();

  constructor(audio: Audio) {
    this.#audio = audio;
  }

  playSent(): Promise<void> {
    return this.#play('sounds/sent.mp3');
  }

  playReceived(): Promise<void> {
    return this.#play('sounds/received.mp3');
  }

  async #play(asset: string): Promise<void> {
    try {
      const player = this.#players.get(asset) ?? this.#audio.createPlayer();
      this.#players.set(asset, player);
      await player.stop();
      await player.play(asset);
    } catch (error) {
      AppLogger.w(`SoundService: failed to play ${asset}: ${error}`);
    }
  }
}

export const soundServiceToken = token<SoundService>('SoundService');
