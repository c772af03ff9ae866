import { typesText } from '#/toolkit/navigation/use_layer_focus';

/** Scrolls to the field that the user types into, when the on-screen keyboard has taken its place. */
export function showFocusedField(): void {
  const { activeElement } = document;
  if (activeElement?.matches(typesText)) {
    activeElement.scrollIntoView({ block: 'nearest' });
  }
}
