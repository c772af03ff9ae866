/** A service that keeps state of the loaded profile. */
export interface ProfileBound {
  /**
   * Runs when another profile has been loaded: drops what belongs to the old one, before it waits for anything, and
   * loads what the new one needs. Services that come earlier in `ProfileManifest` have dropped their state by then.
   */
  resetForProfile(): Promise<void>;
}
