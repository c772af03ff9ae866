/** What the app may ask of the screen. A device that lacks one of these does nothing. */
export interface ScreenControl {
  lockPortrait(): Promise<void>;
  /** Draws behind transparent system bars with light icons. */
  drawEdgeToEdge(): Promise<void>;
  /** From 0 to 1; null gives the brightness back to the system. */
  setBrightness(level: number | null): Promise<void>;
  setKeepAwake(on: boolean): Promise<void>;
}
