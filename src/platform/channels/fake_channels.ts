import { answerCall, type ChannelMethods } from './channel_methods';
import type { Channels, MethodChannel } from './channels';

/** A device whose answers a test writes down. A channel that isn't there has no handler. */
export class FakeChannels implements Channels {
  readonly methods = new Map<string, ChannelMethods>();
  readonly calls: Array<{ readonly channel: string; readonly method: string; readonly value: unknown }> = [];
  readonly #handlers = new Map<string, (method: string, value: unknown) => unknown>();

  channel(name: string): MethodChannel {
    return {
      name,
      invoke: (method, value = null) => {
        this.calls.push({ channel: name, method, value });
        return answerCall(name, this.methods.get(name), method, value);
      },
      setHandler: (handler) => {
        if (handler) {
          this.#handlers.set(name, handler);
        } else {
          this.#handlers.delete(name);
        }
      },
    };
  }

  /** The device calls the app. */
  call(channel: string, method: string, value: unknown): void {
    this.#handlers.get(channel)?.(method, value);
  }
}
