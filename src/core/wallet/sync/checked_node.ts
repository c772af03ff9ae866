/** The node that a wallet is at. Another node is another object, so that what one has answered never vouches for it. */
export abstract class CheckedNode<Client> {
  #checked: Promise<Client> | null = null;

  /** Asks the node which chain it is on. */
  protected abstract check(): Promise<Client>;

  /** Throws while the node can't be asked, or is on another chain. */
  async onMainnet(): Promise<Client> {
    const checked = this.#checked ?? this.check();
    this.#checked = checked;
    try {
      return await checked;
    } catch (error) {
      if (this.#checked === checked) {
        this.#checked = null;
      }
      throw error;
    }
  }

  /** The same, asked anew: what lies behind an address can change. Each pass of a wallet begins with it. */
  stillOnMainnet(): Promise<Client> {
    this.#checked = null;
    return this.onMainnet();
  }
}
