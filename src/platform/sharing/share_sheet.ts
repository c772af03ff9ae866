export interface ShareRequest {
  readonly text: string;
  readonly subject?: string;
  /** The control that asked, for devices that point the sheet at it. */
  readonly anchor?: {
    readonly x: number;
    readonly y: number;
    readonly width: number;
    readonly height: number;
  };
}

export interface ShareSheet {
  /** "copied" where the device has no share sheet and the text went to the clipboard instead. */
  share(request: ShareRequest): Promise<'shared' | 'dismissed' | 'copied'>;
}
