/*
 * Builds the app's icons from SVG path strings and passes on those of `first_icons.ts`, so that
 * one import reaches both sets. `createIcon` makes a component of each path when the module loads,
 * and the control that draws it picks size, line width and fill. The second argument is given only
 * where an icon has to be mirrored with the direction of text, or is a filled shape without lines.
 * A name must not repeat one from `first_icons.ts`: the export here would win over `export *`
 * without an error.
 */
import { createIcon } from './create_icon';

export * from './first_icons';

// Drawn in a square of 24 by lines of width 2. Most come from Lucide, see assets/licences.txt.
export const ArrowUpIcon = createIcon('M12 19V5M6 11l6-6 6 6');
/**
 * Upright arrows need no kind, since their mirror image is the same.
 */
export const ArrowDownIcon = createIcon('M12 5v14M6 13l6 6 6-6');
/**
 * Mirrored where text runs to the left, so it points back along the line in both directions.
 * Callers must not swap it for the right arrow themselves.
 */
export const ArrowLeftIcon = createIcon('M19 12H5M11 6l-6 6 6 6', 'directional');
export const ArrowRightIcon = createIcon('M5 12h14M13 6l6 6-6 6', 'directional');
/**
 * Without a kind, so it keeps its corner whichever way the text runs. A pair of numbers that
 * follows the pair of an `M` is a line: `M7 17 17 7` draws the shaft.
 */
export const ArrowUpRightIcon = createIcon('M7 7h10v10M7 17 17 7');
/**
 * The arrow above turned by half a circle, with its head in the corner at 7, 17.
 */
export const ArrowDownLeftIcon = createIcon('M17 7 7 17M17 17H7V7');
export const ArrowUpFromLineIcon = createIcon('M18 9l-6-6-6 6M12 3v14M5 21h14');
/**
 * The upper arrow points right and the lower one left, in both directions of text.
 */
export const SwapHorizontalIcon = createIcon('M16 3l4 4-4 4M20 7H4M8 21l-4-4 4-4M4 17h16');
/**
 * Down on the left, up on the right.
 */
export const SwapVerticalIcon = createIcon('M3 16l4 4 4-4M7 20V4M21 8l-4-4-4 4M17 4v16');
/**
 * Only up and down are here; the chevrons to the sides come from `first_icons.ts`.
 */
export const ChevronUpIcon = createIcon('M18 15l-6-6-6 6');
export const ChevronDownIcon = createIcon('M6 9l6 6 6-6');
export const AddIcon = createIcon('M5 12h14M12 5v14');
export const CloseIcon = createIcon('M18 6 6 18M6 6l12 12');
/**
 * One stroke from the long end: 20, 6 to 9, 17, then 5 back and up to 4, 12.
 */
export const CheckIcon = createIcon('M20 6 9 17l-5-5');
/**
 * The circle is two half arcs, there and back, as in the other rings here. A single arc that ends
 * where it starts would draw nothing.
 */
export const CheckCircleIcon = createIcon('M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0M16 9l-5.5 5.5L8 12');
/**
 * A solid shape has no lines, so the tick is an outline of its own inside the disc, and the
 * even-odd rule leaves it open as a hole. The radius is 11 because the ring above reaches that far
 * too: 10 and half of its line of 2.
 */
export const CheckCircleFilledIcon = createIcon(
  'M1 12a11 11 0 1 0 22 0 11 11 0 1 0-22 0M8.38 11.52L10.6 13.74L15.62 8.72A1.1 1.1 0 0 1 17.18 10.28L11.38 16.08A1.1 1.1 0 0 1 9.82 16.08L6.82 13.08A1.1 1.1 0 0 1 8.38 11.52z',
  'solid',
);
/**
 * The ring stays open at the upper right, where the long arm of the tick passes through and ends
 * outside it.
 */
export const TaskDoneIcon = createIcon('M21.801 10A10 10 0 1 1 17 3.335M9 11l3 3L22 4');
export const ErrorCircleIcon = createIcon(
  'M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0M12 8L12 12M12 16L12.01 16',
);
/**
 * The triangle ends at the point where it began, at 21.73, 18, and so closes without a `z`.
 */
export const WarningIcon = createIcon(
  'M21.73 18l-8-14a2 2 0 0 0-3.48 0l-8 14A2 2 0 0 0 4 21h16a2 2 0 0 0 1.73-3M12 9v4M12 17h.01',
);
/**
 * The error sign upside down: the dot is at 8 and the bar runs from 16 up to 12.
 */
export const InfoIcon = createIcon('M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0M12 16v-4M12 8h.01');
/**
 * The hook starts as half an ellipse, 3 wide and 2.5 high from its middle, and bends down to 12,
 * 13, above the dot.
 */
export const HelpIcon = createIcon(
  'M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0M9 9.5a3 2.5 0 0 1 6 0c0 2-2 2-3 3.5M12 17h.01',
);
/**
 * The bar ends on the ring: 10 at 45 degrees is 7.071 each way, and 12 - 7.071 is 4.929.
 */
export const BlockedIcon = createIcon('M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0M4.929 4.929 19.07 19.071');
/**
 * The same ring as in the filled one below, so a choice doesn't move when it switches between the
 * two.
 */
export const RadioEmptyIcon = createIcon('M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0');
/**
 * The dot is two rings, of radius 1 and 3. With lines of width 2 they cover 0 to 2 and 2 to 4, and
 * meet as a disc of radius 4. A thinner line would leave a gap between them.
 */
export const RadioFilledIcon = createIcon(
  'M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0M11 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0M9 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0',
);
/**
 * Circles of radius 1 at 5, 12 and 19, which lines of width 2 close to discs of radius 2.
 */
export const MoreHorizontalIcon = createIcon(
  'M11 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0M18 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0M4 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0',
);
/**
 * The handle ends on the rim of the lens: 8 at 45 degrees is 5.66, and 11 + 5.66 is 16.66, which
 * is 21 - 4.34.
 */
export const SearchIcon = createIcon('M21 21l-4.34-4.34M3 11a8 8 0 1 0 16 0 8 8 0 1 0-16 0');
/**
 * The cross runs from 8.5 to 13.5 both ways, so its middle is that of the lens, at 11.
 */
export const SearchOffIcon = createIcon(
  'M13.5 8.5l-5 5M8.5 8.5l5 5M3 11a8 8 0 1 0 16 0 8 8 0 1 0-16 0M21 21l-4.3-4.3',
);
export const SettingsIcon = createIcon(
  'M9.671 4.136a2.34 2.34 0 0 1 4.659 0 2.34 2.34 0 0 0 3.319 1.915 2.34 2.34 0 0 1 2.33 4.033 2.34 2.34 0 0 0 0 3.831 2.34 2.34 0 0 1-2.33 4.033 2.34 2.34 0 0 0-3.319 1.915 2.34 2.34 0 0 1-4.659 0 2.34 2.34 0 0 0-3.32-1.915 2.34 2.34 0 0 1-2.33-4.033 2.34 2.34 0 0 0 0-3.831A2.34 2.34 0 0 1 6.35 6.051a2.34 2.34 0 0 0 3.319-1.915M9 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0',
);
/**
 * The pupil is a ring of radius 3 around the middle of the square.
 */
export const EyeIcon = createIcon(
  'M2.062 12.348a1 1 0 0 1 0-.696 10.75 10.75 0 0 1 19.876 0 1 1 0 0 1 0 .696 10.75 10.75 0 0 1-19.876 0M9 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0',
);
/**
 * Not the eye with a bar laid over it: the outline and the pupil are broken off beside the bar
 * from 2, 2 to 22, 22, so that it stands clear of them. The same bar crosses the other icons that
 * have it.
 */
export const EyeOffIcon = createIcon(
  'M10.733 5.076a10.744 10.744 0 0 1 11.205 6.575 1 1 0 0 1 0 .696 10.8 10.8 0 0 1-1.444 2.49M14.084 14.158a3 3 0 0 1-4.242-4.242M17.479 17.499a10.75 10.75 0 0 1-15.417-5.151 1 1 0 0 1 0-.696 10.75 10.75 0 0 1 4.446-5.143M2 2l20 20',
);
export const ScannerIcon = createIcon(
  'M17 12v4a1 1 0 0 1-1 1h-4M17 3h2a2 2 0 0 1 2 2v2M17 8V7M21 17v2a2 2 0 0 1-2 2h-2M3 7V5a2 2 0 0 1 2-2h2M7 17h.01M7 21H5a2 2 0 0 1-2-2v-2M8 7h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1h-3a1 1 0 0 1-1-1v-3a1 1 0 0 1 1-1z',
);
/**
 * The front sheet is closed. The back one stops at 4, 16 and 16, 4, as though the front one hid
 * the rest.
 */
export const CopyIcon = createIcon(
  'M10 8h10a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2h-10a2 2 0 0 1-2-2v-10a2 2 0 0 1 2-2zM4 16c-1.1 0-2-.9-2-2V4c0-1.1.9-2 2-2h10c1.1 0 2 .9 2 2',
);
export const PasteIcon = createIcon(
  'M12 14h8M16 4h2a2 2 0 0 1 2 2v2.37M17 17l3-3-3-3M8 4H6a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2v-.37M9 2h6a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-6a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1z',
);
/**
 * The links start and end on the rims of the circles: 8.59, 13.51 lies 3 from the middle at 6, 12.
 */
export const ShareIcon = createIcon(
  'M15 5a3 3 0 1 0 6 0 3 3 0 1 0-6 0M3 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0M15 19a3 3 0 1 0 6 0 3 3 0 1 0-6 0M8.59 13.51L15.42 17.49M15.41 6.51L8.59 10.49',
);
export const LinkIcon = createIcon(
  'M11 6l1.5-1.5a5 5 0 0 1 8.415 3.51A5 5 0 0 1 19.5 11.5L18 13M13 18l-1.5 1.5a5 5 0 0 1-8.415-3.51A5 5 0 0 1 4.5 12.5L6 11M9 15l6-6',
);
/**
 * Both halves are those of the link above, to the number; four short ticks replace the bar that
 * joins them. Change the halves in both.
 */
export const LinkOffIcon = createIcon(
  'M11 6l1.5-1.5a5 5 0 0 1 8.415 3.51A5 5 0 0 1 19.5 11.5L18 13M13 18l-1.5 1.5a5 5 0 0 1-8.415-3.51A5 5 0 0 1 4.5 12.5L6 11M17 20v2M2 7h2M20 17h2M7 2v2',
);
/**
 * Mirrored, so the arrow leaves the frame at the upper left where text runs to the left.
 */
export const OpenInNewIcon = createIcon(
  'M15 3h6v6M10 14 21 3M18 13v6a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2h6',
  'directional',
);
export const EditIcon = createIcon(
  'M21.174 6.812a1 1 0 0 0-3.986-3.987L3.842 16.174a2 2 0 0 0-.5.83l-1.321 4.352a.5.5 0 0 0 .623.622l4.353-1.32a2 2 0 0 0 .83-.497zM15 5l4 4',
);
export const DeleteIcon = createIcon(
  'M10 11v6M14 11v6M19 6v14a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2V6M3 6h18M8 6V4a2 2 0 0 1 2-2h4a2 2 0 0 1 2 2v2',
);
/**
 * The sweep flag is 0, so this turns against the clock, the opposite way to `RefreshIcon`.
 */
export const RestoreIcon = createIcon('M3 12a9 9 0 1 0 9-9 9.75 9.75 0 0 0-6.74 2.74L3 8M3 3v5h5');
export const RepeatIcon = createIcon(
  'M17 2l4 4-4 4M3 11v-1a4 4 0 0 1 4-4h14M7 22l-4-4 4-4M21 13v1a4 4 0 0 1-4 4H3',
);
/**
 * The path of `RestoreIcon` with two hands added. A change to the arrow belongs in both.
 */
export const HistoryIcon = createIcon('M3 12a9 9 0 1 0 9-9 9.75 9.75 0 0 0-6.74 2.74L3 8M3 3v5h5M12 7v5l4 2');
export const ClockIcon = createIcon('M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0M12 6v6l4 2');
export const TimerOffIcon = createIcon(
  'M10 2h4M4.6 11a8 8 0 0 0 1.7 8.7 8 8 0 0 0 8.7 1.7M7.4 7.4a8 8 0 0 1 10.3 1 8 8 0 0 1 .9 10.2M2 2l20 20M12 12v-2',
);
/**
 * The days are six dots, at 8, 12 and 16 across and at 13 and 17 down.
 */
export const CalendarIcon = createIcon(
  'M8 2v3M16 2v3M5 3h14a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-14a2 2 0 0 1 2-2zM3 9h18M8 13h.01M12 13h.01M16 13h.01M8 17h.01M12 17h.01M16 17h.01',
);
/**
 * The shackle comes down to 17, 11, the top edge of the body.
 */
export const LockIcon = createIcon(
  'M5 11h14a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-7a2 2 0 0 1 2-2zM7 11V7a5 5 0 0 1 10 0v4',
);
/**
 * The same body, but the shackle stops in the air at 16.9, 6.
 */
export const LockOpenIcon = createIcon(
  'M5 11h14a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-7a2 2 0 0 1 2-2zM7 11V7a5 5 0 0 1 9.9-1',
);
export const KeyIcon = createIcon(
  'M2.586 17.414A2 2 0 0 0 2 18.828V21a1 1 0 0 0 1 1h3a1 1 0 0 0 1-1v-1a1 1 0 0 1 1-1h1a1 1 0 0 0 1-1v-1a1 1 0 0 1 1-1h.172a2 2 0 0 0 1.414-.586l.814-.814a6.5 6.5 0 1 0-4-4zM16 7.5a.5 .5 0 1 0 1 0 .5 .5 0 1 0-1 0',
);
/**
 * Three dots at half the height of a box, like hidden digits in a field.
 */
export const PinIcon = createIcon(
  'M4 6h16a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2h-16a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2zM12 12h.01M17 12h.01M7 12h.01',
);
export const FaceIcon = createIcon(
  'M3 7V5a2 2 0 0 1 2-2h2M17 3h2a2 2 0 0 1 2 2v2M21 17v2a2 2 0 0 1-2 2h-2M7 21H5a2 2 0 0 1-2-2v-2M8 14s1.5 2 4 2 4-2 4-2M9 9h.01M15 9h.01',
);
/**
 * The outline returns unchanged in the two shields below, which add a tick and a cross. All three
 * have to change together, or the shield jumps when one replaces another.
 */
export const ShieldIcon = createIcon(
  'M20 13c0 5-3.5 7.5-7.66 8.95a1 1 0 0 1-.67-.01C7.5 20.5 4 18 4 13V6a1 1 0 0 1 1-1c2 0 4.5-1.2 6.24-2.72a1.17 1.17 0 0 1 1.52 0C14.51 3.81 17 5 19 5a1 1 0 0 1 1 1z',
);
export const ShieldCheckIcon = createIcon(
  'M20 13c0 5-3.5 7.5-7.66 8.95a1 1 0 0 1-.67-.01C7.5 20.5 4 18 4 13V6a1 1 0 0 1 1-1c2 0 4.5-1.2 6.24-2.72a1.17 1.17 0 0 1 1.52 0C14.51 3.81 17 5 19 5a1 1 0 0 1 1 1zM9 12l2 2 4-4',
);
export const ShieldOffIcon = createIcon(
  'M20 13c0 5-3.5 7.5-7.66 8.95a1 1 0 0 1-.67-.01C7.5 20.5 4 18 4 13V6a1 1 0 0 1 1-1c2 0 4.5-1.2 6.24-2.72a1.17 1.17 0 0 1 1.52 0C14.51 3.81 17 5 19 5a1 1 0 0 1 1 1zM14.5 9.5l-5 5M9.5 9.5l5 5',
);
/**
 * The tick is the one of `CheckCircleIcon`, here in a scalloped edge.
 */
export const VerifiedIcon = createIcon(
  'M3.85 8.62a4 4 0 0 1 4.78-4.77 4 4 0 0 1 6.74 0 4 4 0 0 1 4.78 4.78 4 4 0 0 1 0 6.74 4 4 0 0 1-4.77 4.78 4 4 0 0 1-6.75 0 4 4 0 0 1-4.78-4.77 4 4 0 0 1 0-6.76M16 9l-5.5 5.5L8 12',
);
export const CloudIcon = createIcon('M17.5 19H9a7 7 0 1 1 6.71-9h1.79a4.5 4.5 0 1 1 0 9');
export const CloudOffIcon = createIcon(
  'M10.94 5.274A7 7 0 0 1 15.71 10h1.79a4.5 4.5 0 0 1 4.222 6.057M18.796 18.81A4.5 4.5 0 0 1 17.5 19H9A7 7 0 0 1 5.79 5.78M2 2l20 20',
);
/**
 * The cloud is open below, from 5, 16.75 to 19, 17.74, to leave room for the arrow, whose tip is
 * at 13.
 */
export const CloudUploadIcon = createIcon(
  'M12 13v8M5 16.75A7 7 0 1 1 15.71 9h1.79a4.5 4.5 0 0 1 1.5 8.742M9 16l3-3 3 3',
);
/**
 * Here the tip is at the lower end, 21; the shaft covers the same stretch as in the upload.
 */
export const CloudDownloadIcon = createIcon(
  'M12 21v-8M5 16.748A7 7 0 1 1 15.71 9h1.79a4.5 4.5 0 0 1 1.5 8.742M9 18l3 3 3-3',
);
export const CloudSyncIcon = createIcon(
  'M17 18l-1.535 1.605a5 5 0 0 1-8-1.5M17 22v-4h-4M20.996 15.251A4.5 4.5 0 0 0 17.495 8h-1.79a7 7 0 1 0-12.709 5.607M7 10v4h4M7 14l1.535-1.605a5 5 0 0 1 8 1.5',
);
export const CloudCheckIcon = createIcon(
  'M17 15l-5.5 5.5L9 18M5.516 16.07A7 7 0 1 1 15.71 8h1.79a4.5 4.5 0 0 1 3.501 7.327',
);
export const SystemUpdateIcon = createIcon(
  'M7 2h10a2 2 0 0 1 2 2v16a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2M12 7v8M9 12.5l3 3 3-3M12 18.5h.01',
);
export const WifiOffIcon = createIcon(
  'M12 20h.01M8.5 16.429a5 5 0 0 1 7 0M5 12.859a10 10 0 0 1 5.17-2.69M19 12.859a10 10 0 0 0-2.007-1.523M2 8.82a15 15 0 0 1 4.177-2.643M22 8.82a15 15 0 0 0-11.288-3.764M2 2l20 20',
);
/**
 * Arcs of radius 6 and 10 on both sides of a small ring, all around 12, 12.
 */
export const BroadcastIcon = createIcon(
  'M16.247 7.761a6 6 0 0 1 0 8.478M19.075 4.933a10 10 0 0 1 0 14.134M4.925 19.067a10 10 0 0 1 0-14.134M7.753 16.239a6 6 0 0 1 0-8.478M10 12a2 2 0 1 0 4 0 2 2 0 1 0-4 0',
);
/**
 * The beam starts on the rim of the hub: 2 at 45 degrees is 1.41, which gives 13.41, 10.59.
 */
export const RadarIcon = createIcon(
  'M19.07 4.93A10 10 0 0 0 6.99 3.34M4 6h.01M2.29 9.62a10 10 0 1 0 19.02-1.27M16.24 7.76a6 6 0 1 0-8.01 8.91M12 18h.01M17.99 11.66a6 6 0 0 1-2.22 5.01M10 12a2 2 0 1 0 4 0 2 2 0 1 0-4 0M13.41 10.59l5.66-5.66',
);
export const PersonIcon = createIcon('M7 8a5 5 0 1 0 10 0 5 5 0 1 0-10 0M20 21a8 8 0 0 0-16 0');
/**
 * The head is 2 further left than in `PersonIcon`, and the shoulder breaks off before the plus.
 */
export const PersonAddIcon = createIcon(
  'M2 21a8 8 0 0 1 13.292-6M5 8a5 5 0 1 0 10 0 5 5 0 1 0-10 0M19 16v6M22 19h-6',
);
export const ContactsIcon = createIcon(
  'M15 13a3 3 0 1 0-6 0M4 19.5v-15A2.5 2.5 0 0 1 6.5 2H19a1 1 0 0 1 1 1v18a1 1 0 0 1-1 1H6.5a1 1 0 0 1 0-5H20M10 8a2 2 0 1 0 4 0 2 2 0 1 0-4 0',
);
export const ImageIcon = createIcon(
  'M5 3h14a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-14a2 2 0 0 1 2-2zM7 9a2 2 0 1 0 4 0 2 2 0 1 0-4 0M21 15l-3.086-3.086a2 2 0 0 0-2.828 0L6 21',
);
export const CameraOffIcon = createIcon(
  'M14.564 14.558a3 3 0 1 1-4.122-4.121M2 2l20 20M20 20H4a2 2 0 0 1-2-2V9a2 2 0 0 1 2-2h1.997a2 2 0 0 0 .819-.175M9.695 4.024A2 2 0 0 1 10.004 4h3.993a2 2 0 0 1 1.76 1.05l.486.9A2 2 0 0 0 18.003 7H20a2 2 0 0 1 2 2v7.344',
);
export const KeyboardIcon = createIcon(
  'M10 8h.01M12 12h.01M14 8h.01M16 12h.01M18 8h.01M6 8h.01M7 16h10M8 12h.01M4 4h16a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2h-16a2 2 0 0 1-2-2v-12a2 2 0 0 1 2-2z',
);
export const BoltIcon = createIcon(
  'M15.914 4a1.5 1.5 0 0 0-2.474-1.561l-9 9A1.5 1.5 0 0 0 5.5 14h4.002a.5.5 0 0 1 .471.666L8.086 20a1.5 1.5 0 0 0 2.475 1.56l9-9A1.5 1.5 0 0 0 18.5 10h-3.997a.5.5 0 0 1-.472-.667z',
);
export const BoltOffIcon = createIcon(
  'M10.768 5.111 13.44 2.44a1.5 1.5 0 0 1 2.474 1.561l-1.633 4.625M18.889 13.232l.672-.672A1.5 1.5 0 0 0 18.5 10h-2.844M2 2l20 20M7.94 7.94l-3.5 3.499A1.5 1.5 0 0 0 5.5 14h4.002a.5.5 0 0 1 .471.666L8.086 20a1.5 1.5 0 0 0 2.475 1.56l5.5-5.5',
);
export const VibrationIcon = createIcon(
  'M2 8l2 2-2 2 2 2-2 2M22 8l-2 2 2 2-2 2 2 2M10 5h4a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2h-4a2 2 0 0 1-2-2v-10a2 2 0 0 1 2-2z',
);
export const NodeIcon = createIcon(
  'M4 2h16a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2h-16a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2zM4 14h16a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2h-16a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2zM6 6L6.01 6M6 18L6.01 18',
);
export const NetworkIcon = createIcon(
  'M17 16h4a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1h-4a1 1 0 0 1-1-1v-4a1 1 0 0 1 1-1zM3 16h4a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1h-4a1 1 0 0 1-1-1v-4a1 1 0 0 1 1-1zM10 2h4a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1h-4a1 1 0 0 1-1-1v-4a1 1 0 0 1 1-1zM5 16v-3a1 1 0 0 1 1-1h12a1 1 0 0 1 1 1v3M12 12V8',
);
export const CodeIcon = createIcon(
  'M8 3H7a2 2 0 0 0-2 2v5a2 2 0 0 1-2 2 2 2 0 0 1 2 2v5c0 1.1.9 2 2 2h1M16 21h1a2 2 0 0 0 2-2v-5c0-1.1.9-2 2-2a2 2 0 0 1-2-2V5a2 2 0 0 0-2-2h-1',
);
export const SavingsIcon = createIcon(
  'M11 17h3v2a1 1 0 0 0 1 1h2a1 1 0 0 0 1-1v-3a3.16 3.16 0 0 0 2-2h1a1 1 0 0 0 1-1v-2a1 1 0 0 0-1-1h-1a5 5 0 0 0-2-4V3a4 4 0 0 0-3.2 1.6l-.3.4H11a6 6 0 0 0-6 6v1a5 5 0 0 0 2 4v3a1 1 0 0 0 1 1h2a1 1 0 0 0 1-1zM16 10h.01M2 8v1a2 2 0 0 0 2 2h1',
);
export const CurrencyExchangeIcon = createIcon(
  'M3 12a9 9 0 0 1 9-9 9.75 9.75 0 0 1 6.74 2.74L21 8M21 3v5h-5M21 12a9 9 0 0 1-9 9 9.75 9.75 0 0 1-6.74-2.74L3 16M8 16H3v5M14.3 9.5h-3.4a1.25 1.25 0 0 0 0 2.5h2.2a1.25 1.25 0 0 1 0 2.5H9.7M12 8v8',
);
/**
 * The card's outline is left open at the lower right for the plus, which is in the same place as
 * in `PersonAddIcon`.
 */
export const CardAddIcon = createIcon(
  'M12 19H4a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2h16a2 2 0 0 1 2 2v5M2 10h20M19 16v6M16 19h6',
);
export const ReceiptIcon = createIcon(
  'M13 16H8M14 8H8M16 12H8M4 3a1 1 0 0 1 1-1 1.3 1.3 0 0 1 .7.2l.933.6a1.3 1.3 0 0 0 1.4 0l.934-.6a1.3 1.3 0 0 1 1.4 0l.933.6a1.3 1.3 0 0 0 1.4 0l.933-.6a1.3 1.3 0 0 1 1.4 0l.934.6a1.3 1.3 0 0 0 1.4 0l.933-.6A1.3 1.3 0 0 1 19 2a1 1 0 0 1 1 1v18a1 1 0 0 1-1 1 1.3 1.3 0 0 1-.7-.2l-.933-.6a1.3 1.3 0 0 0-1.4 0l-.934.6a1.3 1.3 0 0 1-1.4 0l-.933-.6a1.3 1.3 0 0 0-1.4 0l-.933.6a1.3 1.3 0 0 1-1.4 0l-.934-.6a1.3 1.3 0 0 0-1.4 0l-.933.6a1.3 1.3 0 0 1-.7.2 1 1 0 0 1-1-1z',
);
export const StorefrontIcon = createIcon(
  'M15 21v-5a1 1 0 0 0-1-1h-4a1 1 0 0 0-1 1v5M17.774 10.31a1.12 1.12 0 0 0-1.549 0 2.5 2.5 0 0 1-3.451 0 1.12 1.12 0 0 0-1.548 0 2.5 2.5 0 0 1-3.452 0 1.12 1.12 0 0 0-1.549 0 2.5 2.5 0 0 1-3.77-3.248l2.889-4.184A2 2 0 0 1 7 2h10a2 2 0 0 1 1.653.873l2.895 4.192a2.5 2.5 0 0 1-3.774 3.244M4 10.95V19a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2v-8.05',
);
export const DocumentIcon = createIcon(
  'M6 22a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2h8a2.4 2.4 0 0 1 1.704.706l3.588 3.588A2.4 2.4 0 0 1 20 8v12a2 2 0 0 1-2 2zM14 2v5a1 1 0 0 0 1 1h5M10 9H8M16 13H8M16 17H8',
);
export const FolderIcon = createIcon(
  'M20 20a2 2 0 0 0 2-2V8a2 2 0 0 0-2-2h-7.9a2 2 0 0 1-1.69-.9L9.6 3.9A2 2 0 0 0 7.93 3H4a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2Z',
);
/**
 * The four marks run from 2 to 6, across the left edge of the sheet at 4, like the rings of a
 * binder.
 */
export const NotesIcon = createIcon(
  'M2 6h4M2 10h4M2 14h4M2 18h4M6 2h12a2 2 0 0 1 2 2v16a2 2 0 0 1-2 2h-12a2 2 0 0 1-2-2v-16a2 2 0 0 1 2-2zM9.5 8h5M9.5 12H16M9.5 16H14',
);
export const MessageIcon = createIcon(
  'M22 17a2 2 0 0 1-2 2H6.828a2 2 0 0 0-1.414.586l-2.202 2.202A.71.71 0 0 1 2 21.286V5a2 2 0 0 1 2-2h16a2 2 0 0 1 2 2zM7 11h10M7 15h6M7 7h8',
);
export const MessageOffIcon = createIcon(
  'M19 19H6.828a2 2 0 0 0-1.414.586l-2.202 2.202A.7.7 0 0 1 2 21.286V5a2 2 0 0 1 1.184-1.826M2 2l20 20M8.656 3H20a2 2 0 0 1 2 2v11.344',
);
export const AtIcon = createIcon('M8 12a4 4 0 1 0 8 0 4 4 0 1 0-8 0M16 8v5a3 3 0 0 0 6 0v-1a10 10 0 1 0-4 8');
export const TrendingUpIcon = createIcon('M16 7h6v6M22 7l-8.5 8.5-5-5L2 17');
export const FilterIcon = createIcon(
  'M10 20a1 1 0 0 0 .553.895l2 1A1 1 0 0 0 14 21v-7a2 2 0 0 1 .517-1.341L21.74 4.67A1 1 0 0 0 21 3H3a1 1 0 0 0-.742 1.67l7.225 7.989A2 2 0 0 1 10 14z',
);
/**
 * Only the top layer is a closed shape. The two below show just their front edges.
 */
export const LayersIcon = createIcon(
  'M12.83 2.18a2 2 0 0 0-1.66 0L2.6 6.08a1 1 0 0 0 0 1.83l8.58 3.91a2 2 0 0 0 1.66 0l8.58-3.9a1 1 0 0 0 0-1.83zM2 12a1 1 0 0 0 .58.91l8.6 3.91a2 2 0 0 0 1.65 0l8.58-3.9A1 1 0 0 0 22 12M2 17a1 1 0 0 0 .58.91l8.6 3.91a2 2 0 0 0 1.65 0l8.58-3.9A1 1 0 0 0 22 17',
);
export const BookmarkIcon = createIcon(
  'M17 3a2 2 0 0 1 2 2v15a1 1 0 0 1-1.496.868l-4.512-2.578a2 2 0 0 0-1.984 0l-4.512 2.578A1 1 0 0 1 5 20V5a2 2 0 0 1 2-2z',
);
/**
 * The outline of `BookmarkIcon`, with a plus in front of it; keep the two outlines equal.
 */
export const BookmarkAddIcon = createIcon(
  'M12 7v6M15 10H9M17 3a2 2 0 0 1 2 2v15a1 1 0 0 1-1.496.868l-4.512-2.578a2 2 0 0 0-1.984 0l-4.512 2.578A1 1 0 0 1 5 20V5a2 2 0 0 1 2-2z',
);
/**
 * Solid, because the path traces the edges of the shape itself; a line along them would thicken
 * it.
 */
export const WalletConnectIcon = createIcon(
  'M5.62 7.97a9.16 9.16 0 0 1 12.76 0l.42.41a.43.43 0 0 1 0 .63l-1.45 1.42a.23.23 0 0 1-.32 0l-.58-.57a6.4 6.4 0 0 0-8.9 0l-.62.6a.23.23 0 0 1-.32 0l-1.45-1.4a.43.43 0 0 1 0-.63zm15.76 2.93 1.29 1.27a.43.43 0 0 1 0 .62l-5.82 5.7a.46.46 0 0 1-.64 0l-4.13-4.04a.1.1 0 0 0-.16 0L7.8 18.49a.46.46 0 0 1-.64 0l-5.82-5.7a.43.43 0 0 1 0-.62l1.3-1.27a.46.46 0 0 1 .63 0l4.13 4.05q.09.06.16 0l4.13-4.05a.46.46 0 0 1 .64 0l4.13 4.05q.07.06.16 0l4.13-4.05a.46.46 0 0 1 .64 0',
  'solid',
);
export const PowerIcon = createIcon('M12 2v10M18.4 6.6a9 9 0 1 1-12.77.04');
/**
 * Mirrored, so the nose points to the upper left where text runs to the left. The last line is the
 * fold from the nose inward.
 */
export const SendIcon = createIcon(
  'M10.03 15.76a3 3 0 0 0-1.8-1.8l-5.71-2.08a1 1 0 0 1 .1-1.8l17-7a1 1 0 0 1 1.3 1.3l-7 17a1 1 0 0 1-1.86-.04zM20.7 3.3 9.34 14.66',
  'directional',
);
