export interface AudioPlayer {
  /** Starts the asset from its beginning; throws when it can't be played. */
  play(asset: string): Promise<void>;
  stop(): Promise<void>;
}

export interface Audio {
  createPlayer(): AudioPlayer;
}
