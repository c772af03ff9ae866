/** So short that nobody sees the page stand still, whatever follows. */
const stretchMs = 10;

let lastPause = 0;

/**
 * For long work on the page's thread: called between its pieces, it waits when it is time to let the page draw. Other
 * waits don't do that: answers of `crypto.subtle`, for one, come before every frame.
 */
export async function letPageDraw(): Promise<void> {
  if (performance.now() - lastPause > stretchMs) {
    await nextTask();
    lastPause = performance.now();
  }
}

/** Not a timer: in a hidden page those wait for a second. */
function nextTask(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve) => {
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}
