import type { ChannelMethods } from '#/platform/channels/channel_methods';

/** The host's end of one named channel. */
export interface HostChannel {
  readonly name: string;
  /** Called for each page; `call` reaches the handler that the page set, if any. */
  connect(page: ChannelPage): ChannelMethods;
  /** Runs once when the host stops. */
  close?(): Promise<void>;
}

export interface ChannelPage {
  call(method: string, value: unknown): void;
}
