/**
 * A colour of the design, drawn for blue, in whatever accent lies around the element: greys stay, very dark colours
 * become the accent's dark shades, all others turn their hue. Compute it once, outside of the component:
 *
 *     const tints = { '--border': tint(0x66285aa0) };
 *     <div className={styles.card} style={tints}>
 *     .card { border: 1px solid var(--border); }
 *
 * @param color 0xAARRGGBB
 */
export function tint(color: number): string {
  const channel = (shift: number) => ((color >>> shift) & 0xff) / 255;
  const [alpha, red, green, blue] = [channel(24), channel(16), channel(8), channel(0)];
  const { hue, saturation, lightness } = toHsl(red, green, blue);
  if (saturation < 0.05) {
    return `rgb(${red * 255} ${green * 255} ${blue * 255} / ${alpha})`;
  }
  if (lightness < 0.28) {
    const shade = lightness < 0.13 ? 1 : lightness < 0.19 ? 2 : 3;
    return `color-mix(in srgb, var(--accent-dark-shade-${shade}) ${alpha * 100}%, transparent)`;
  }
  return `hsl(calc(${hue} + var(--accent-tint-angle)) ${saturation * 100}% ${lightness * 100}% / ${alpha})`;
}

/** Hue in degrees, the others from 0 to 1. */
function toHsl(red: number, green: number, blue: number) {
  const most = Math.max(red, green, blue);
  const range = most - Math.min(red, green, blue);
  const lightness = most - range / 2;
  if (range === 0) {
    return { hue: 0, saturation: 0, lightness };
  }
  const sextant =
    most === red
      ? (green - blue) / range
      : most === green
        ? (blue - red) / range + 2
        : (red - green) / range + 4;
  return { hue: sextant * 60, saturation: range / (1 - Math.abs(2 * lightness - 1)), lightness };
}
