import type { CDPSession, Page } from 'playwright-core';

/** A fingerprint sensor that the browser pretends to have. Every touch is the owner's until told otherwise. */
export class VirtualSensor {
  readonly #page: Page;
  #session: CDPSession | null = null;
  #authenticatorId = '';

  constructor(page: Page) {
    this.#page = page;
  }

  async add(): Promise<void> {
    this.#session = await this.#page.context().newCDPSession(this.#page);
    await this.#session.send('WebAuthn.enable');
    const { authenticatorId } = await this.#session.send('WebAuthn.addVirtualAuthenticator', {
      options: {
        protocol: 'ctap2',
        transport: 'internal',
        hasResidentKey: true,
        hasUserVerification: true,
        isUserVerified: true,
      },
    });
    this.#authenticatorId = authenticatorId;
  }

  /** Whether the next touches are the owner's finger or a stranger's. */
  async recognise(isUserVerified: boolean): Promise<void> {
    if (!this.#session) {
      throw new Error('This phone has no sensor.');
    }
    const authenticatorId = this.#authenticatorId;
    await this.#session.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified });
  }
}
