/** A service that keeps state of the loaded profile. */
export interface ProfileBound {
  /** Runs when another profile has been loaded: drops what belongs to the old one and loads what the new one needs. */
  resetForProfile(): Promise<void>;
}
