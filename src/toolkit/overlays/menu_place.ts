const gap = 8;
const largestHeight = 320;

export interface MenuPlace {
  readonly left: number;
  readonly width: number;
  readonly maxHeight: number;
  readonly top?: number;
  readonly bottom?: number;
}

type Box = Pick<DOMRect, 'left' | 'top' | 'bottom' | 'width'>;

/** Under the control, or above it where the room below is too small for the menu and there is more above. */
export function placeMenu(control: Box, screen: Box): MenuPlace {
  const left = control.left - screen.left;
  const { width } = control;
  const above = control.top - screen.top - gap;
  const below = screen.bottom - control.bottom - gap;
  return below >= largestHeight || below >= above
    ? { left, width, top: control.bottom - screen.top + gap, maxHeight: Math.min(largestHeight, below) }
    : { left, width, bottom: screen.bottom - control.top + gap, maxHeight: Math.min(largestHeight, above) };
}
