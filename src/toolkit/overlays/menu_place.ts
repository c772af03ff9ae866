export interface MenuPlace {
  readonly left: number;
  readonly width: number;
  readonly maxHeight: number;
  readonly top?: number;
  readonly bottom?: number;
}

/** Under the control, or above it where the room below is too small for the menu and there is more above. */
export function placeMenu(
  anchor: Pick<DOMRect, 'left' | 'top' | 'bottom' | 'width'>,
  screenHeight: number,
  gap: number,
  maxHeight: number,
): MenuPlace {
  const { left, width } = anchor;
  const above = anchor.top - gap;
  const below = screenHeight - anchor.bottom - gap;
  return below >= maxHeight || below >= above
    ? { left, width, top: anchor.bottom + gap, maxHeight: Math.min(maxHeight, below) }
    : { left, width, bottom: screenHeight - anchor.top + gap, maxHeight: Math.min(maxHeight, above) };
}
