/** The toolkit's own vibrations. A device without a motor does nothing. */
export interface Haptics {
  lightImpact(): void;
  mediumImpact(): void;
  selectionClick(): void;
}
