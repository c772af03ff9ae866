/** A named road between the app and the device: method calls with a map (or a plain value) and a reply. */
export interface MethodChannel {
  readonly name: string;
  /**
   * Rejects with a `ChannelError` when the device could not do it, and with `MissingChannelError` when it has
   * nothing that answers this method.
   */
  invoke(method: string, value?: unknown): Promise<unknown>;
  /** Calls that the device makes, which get no reply; one handler a channel, null removes it. */
  setHandler(handler: ((method: string, value: unknown) => unknown) | null): void;
}

export interface Channels {
  channel(name: string): MethodChannel;
}

export class ChannelError extends Error {
  override readonly name = 'ChannelError';

  constructor(
    readonly code: string,
    message = '',
    readonly details: unknown = null,
  ) {
    super(message);
  }
}

export class MissingChannelError extends Error {
  override readonly name = 'MissingChannelError';
}
