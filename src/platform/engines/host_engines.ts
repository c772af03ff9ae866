import type { Cancel } from '#/toolkit/cancel';
import type { HostLink } from '../host_link';
import type { EngineProcess, Engines } from './engines';

export class HostEngines implements Engines {
  readonly #link: HostLink;

  constructor(link: HostLink) {
    this.#link = link;
  }

  async start(engine: string): Promise<EngineProcess> {
    return new HostEngineProcess(this.#link, await this.#link.services.engines.start(engine));
  }
}

class HostEngineProcess implements EngineProcess {
  readonly #link: HostLink;
  readonly #number: number;
  readonly ended: Promise<void>;

  constructor(link: HostLink, number: number) {
    this.#link = link;
    this.#number = number;
    // When the host itself is lost, so is the engine.
    this.ended = link.services.engines.ended(number).catch(() => {});
  }

  call(method: string, ...values: readonly unknown[]): Promise<unknown> {
    return this.#link.services.engines.call(this.#number, method, values);
  }

  onEvent(listener: (name: string, value: unknown) => void): Cancel {
    return this.#link.on('engines.event', (engine, name, value) => {
      if (engine === this.#number) {
        listener(name, value);
      }
    });
  }

  stop(): Promise<void> {
    return this.#link.services.engines.stop(this.#number);
  }
}
