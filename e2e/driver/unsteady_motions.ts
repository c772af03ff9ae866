/**
 * Runs in a page before its own scripts, and has to bring along all that it needs.
 *
 * A page that slides in stands still for its first frames, beside the screen. Playwright, which waits for two equal frames,
 * would take that for its place, and tap where a button isn't any more when the click comes. So what moves is never in the
 * same place for two frames, by less than anybody sees.
 */
export function makeMotionsUnsteady(): void {
  const { animate } = Element.prototype;
  Element.prototype.animate = function (this: HTMLElement, frames, options) {
    const animation = animate.call(this, frames, options);
    const shift = (pixels: number) => {
      const isMoving = animation.playState === 'running';
      this.style.translate = isMoving ? `${pixels}px` : '';
      if (isMoving) {
        requestAnimationFrame(() => shift(0.01 - pixels));
      }
    };
    if (JSON.stringify(frames).includes('transform')) {
      shift(0);
    }
    return animation;
  };
}
