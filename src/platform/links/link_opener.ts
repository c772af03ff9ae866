export interface LinkOpener {
  /**
   * Opens an address in another app. False when the device does not open it: the scheme is not allowed, or no
   * app takes it. Rejects when asking the system failed.
   */
  open(url: string): Promise<boolean>;
}
