/** This version opens no sessions with web apps outside of its own browser. Whoever could offer one asks first. */
export function walletConnectAvailable(): boolean {
  return false;
}
