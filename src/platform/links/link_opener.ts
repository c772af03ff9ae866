export interface LinkOpener {
  /** Opens an address in another app. False when the scheme is not allowed or nothing opens it. */
  open(url: string): Promise<boolean>;
}
