/** Whatever ends the command: Ctrl-C, another program, or the terminal that closes. */
export function onEndSignal(end: () => void): void {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
    process.once(signal, end);
  }
}
