import { findBrowsers } from './browser';

/** The programs that may show a window, the first choice first; none on a machine without a screen. */
export function windowPrograms(chosen: string | null): string[] {
  if (chosen) {
    return chosen === 'none' ? [] : [chosen];
  }
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  const hasScreen = process.platform !== 'linux' || DISPLAY || WAYLAND_DISPLAY;
  return hasScreen ? findBrowsers() : [];
}
