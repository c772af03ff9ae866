/*
 * Builds a handful of icons from path strings when the module loads; `icons.ts` exports them again
 * beside its own.
 */
import { createIcon } from './create_icon';

// What the first screen draws. It imports them from here: with `icons.ts` it would load all the others.
export const ChevronLeftIcon = createIcon('M15 18l-6-6 6-6', 'directional');
/**
 * Mirrored where text runs to the left, so a control that leads onward needs no second icon.
 */
export const ChevronRightIcon = createIcon('M9 18l6-6-6-6', 'directional');
export const HomeIcon = createIcon('M3 11l9-8 9 8M5 10v10h14V10');
/**
 * The clasp is a circle of radius 0.3, which the line around it thickens to a dot.
 */
export const WalletIcon = createIcon(
  'M3 7a2 2 0 0 1 2-2h11a2 2 0 0 1 2 2H5a1 1 0 0 0 0 2h14a2 2 0 0 1 2 2v6a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2zM16.2 13.5a.3.3 0 1 0 .6 0 .3.3 0 1 0-.6 0',
);
export const GlobeIcon = createIcon(
  'M3 12a9 9 0 1 0 18 0 9 9 0 1 0-18 0M3 12h18M12 3c2.4 2.5 3.6 5.5 3.6 9s-1.2 6.5-3.6 9c-2.4-2.5-3.6-5.5-3.6-9S9.6 5.5 12 3z',
);
export const BackspaceIcon = createIcon(
  'M10 5a2 2 0 0 0-1.344.519l-6.328 5.74a1 1 0 0 0 0 1.481l6.328 5.741A2 2 0 0 0 10 19h10a2 2 0 0 0 2-2V7a2 2 0 0 0-2-2zM12 9l6 6M18 9l-6 6',
  'directional',
);
/**
 * Three quarters of a circle, clockwise, and not mirrored: the turn means the same in both
 * directions of text.
 */
export const RefreshIcon = createIcon('M21 12a9 9 0 1 1-9-9c2.52 0 4.93 1 6.74 2.74L21 8M21 3v5h-5');
export const HourglassIcon = createIcon(
  'M5 22h14M5 2h14M17 22v-4.172a2 2 0 0 0-.586-1.414L12 12l-4.414 4.414A2 2 0 0 0 7 17.828V22M7 2v4.172a2 2 0 0 0 .586 1.414L12 12l4.414-4.414A2 2 0 0 0 17 6.172V2',
);
/**
 * `h.01` is a dot: the round ends of a line that has almost no length.
 */
export const FingerprintIcon = createIcon(
  'M12 10a2 2 0 0 0-2 2c0 1.02-.1 2.51-.26 4M14 13.12c0 2.38 0 6.38-1 8.88M17.29 21.02c.12-.6.43-2.3.5-3.02M2 12a10 10 0 0 1 18-6M2 16h.01M21.8 16c.2-2 .131-5.354 0-6M5 19.5C5.5 18 6 15 6 12a6 6 0 0 1 .34-2M8.65 22c.21-.66.45-1.32.57-2M9 6.8a6 6 0 0 1 9 5.2v2',
);
