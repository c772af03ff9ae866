import type { HostLink } from '../host_link';
import { answerCall, type ChannelMethods } from './channel_methods';
import type { Channels, MethodChannel } from './channels';

type Handler = (method: string, value: unknown) => unknown;

/** Channels that the host answers, and a few that only the page can answer. */
export class HostChannels implements Channels {
  readonly #link: HostLink;
  readonly #ownChannels: ReadonlyMap<string, ChannelMethods>;
  readonly #handlers = new Map<string, Handler>();

  constructor(link: HostLink, ownChannels: ReadonlyMap<string, ChannelMethods> = new Map()) {
    this.#link = link;
    this.#ownChannels = ownChannels;
    link.on('channels.call', (channel, method, value) => this.#handlers.get(channel)?.(method, value));
  }

  channel(name: string): MethodChannel {
    const own = this.#ownChannels.get(name);
    return {
      name,
      invoke: (method, value = null) =>
        own ? answerCall(name, own, method, value) : this.#link.services.channels.invoke(name, method, value),
      setHandler: (handler) => {
        if (handler) {
          this.#handlers.set(name, handler);
        } else {
          this.#handlers.delete(name);
        }
      },
    };
  }
}
