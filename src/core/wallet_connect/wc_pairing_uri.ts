/*
 * Turns the text of a WalletConnect code into its topic, or into the reason why it can't be used.
 * `parse` checks the prefix first, then splits the path into topic and version, and looks at the
 * query last.
 */
import { Value } from '#/toolkit/value';

const hexKey = /^[0-9a-f]{64}$/i;

export type WcPairingUriProblem = 'outdatedVersion' | 'malformed';
export type WcPairingUriParse = WcPairingUriValid | WcPairingUriInvalid;

/** What a WalletConnect code refers to. The key that comes with it is not kept. */
export class WcPairingUri extends Value<{ readonly topic: string }> {
  /** Null for a text that isn't such a code at all. */
  static parse(text: string): WcPairingUriParse | null {
    const trimmed = text.trim();
    if (!/^wc:/i.test(trimmed)) {
      return null;
    }
    // With `//` the URL parser would take the topic for part of the authority, and the path would
    // lack it.
    const link = `wc:${trimmed.slice(3).replace(/^\/\//, '')}`;
    if (!URL.canParse(link)) {
      return new WcPairingUriInvalid({ problem: 'malformed' });
    }
    const { pathname, searchParams } = new URL(link);
    const at = pathname.lastIndexOf('@');
    // Without an "@" the index is -1: the topic becomes empty and the version the whole path,
    // which ends as malformed.
    const [topic, version] = [pathname.slice(0, Math.max(0, at)), pathname.slice(at + 1)];
    // Comes before the check of the topic's form, so `wc:8a5e5bdc@1` is outdated and not
    // malformed.
    if (topic !== '' && version === '1') {
      return new WcPairingUriInvalid({ problem: 'outdatedVersion' });
    }
    const isValid =
      version === '2' &&
      hexKey.test(topic) &&
      hexKey.test(searchParams.get('symKey') ?? '') &&
      !!searchParams.get('relay-protocol');
    return isValid
      ? new WcPairingUriValid({ uri: new WcPairingUri({ topic }) })
      : new WcPairingUriInvalid({ problem: 'malformed' });
  }
}

export class WcPairingUriValid extends Value<{ readonly uri: WcPairingUri }> {}

export class WcPairingUriInvalid extends Value<{ readonly problem: WcPairingUriProblem }> {}
