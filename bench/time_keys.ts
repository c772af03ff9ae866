/**
 * Runs in the page: `page.evaluate(timeKeys, selector)`. What each key of the amount keypad costs until its digit is on
 * the screen, where the selector finds the amount.
 */
export async function timeKeys(figure: string): Promise<number[]> {
  const { port1, port2 } = new MessageChannel();
  const times: number[] = [];
  // A hidden page may have a keypad too.
  const keys = [...document.querySelectorAll<HTMLElement>('[data-key^="keypad_"]')].filter((key) =>
    key.checkVisibility(),
  );
  for (const name of [1, 2, 3, 'dot', 4, 5, 6, 'del', 'del', 7, 8]) {
    await new Promise(requestAnimationFrame);
    const begin = performance.now();
    keys.find(({ dataset }) => dataset.key === `keypad_${name}`)?.click();
    // Comes after the frame's own work.
    await new Promise((resolve) => {
      port1.onmessage = resolve;
      port2.postMessage(null);
    });
    times.push(performance.now() - begin);
  }
  const shown = document.querySelector(figure)?.textContent ?? '';
  if (!shown.startsWith('123.478')) {
    throw new Error(`The keys made "${shown}"`);
  }
  return times;
}
