/**
 * Runs in the page, where no answer of the browser's driver takes part: `page.evaluate(timeLastTapTo, selector)`.
 * From the last tap before the first view that fits the selector to the frame that shows it.
 */
export function timeLastTapTo(selector: string): Promise<number> {
  return new Promise((resolve) => {
    let lastTap = 0;
    addEventListener(
      'click',
      ({ timeStamp }) => {
        lastTap = timeStamp;
      },
      true,
    );
    const look = (now: number) => {
      if (document.querySelector(selector)) {
        resolve(now - lastTap);
      } else {
        requestAnimationFrame(look);
      }
    };
    requestAnimationFrame(look);
  });
}
