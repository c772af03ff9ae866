/** For a process that the host started: it ends with the host, and not before. `endOthers`: those that it has started. */
export function endWithHost(endOthers = async (): Promise<void> => {}): void {
  const end = () => void endOthers().then(leave, leave);
  process.on('disconnect', end);
  if (!process.connected) {
    end();
  }
  // Ctrl-C reaches every process of the terminal, but the host decides when this one ends.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => {});
  }
}

/** An ordinary end would save what the next host may have opened already, and wait for a drive that is gone. */
function leave(): void {
  process.kill(process.pid, 'SIGKILL');
}
