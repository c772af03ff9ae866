type Rect = Pick<DOMRectReadOnly, 'left' | 'top' | 'width'>;

/**
 * The transform that shows a square lying at `rest` where another one is. Animated to none, it takes the square
 * there in a straight line; its origin must be the upper left corner.
 */
export function linearQrRectTween(from: Rect, rest: Rect): string {
  return `translate(${from.left - rest.left}px, ${from.top - rest.top}px) scale(${from.width / rest.width})`;
}
