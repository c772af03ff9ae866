import { Value } from '#/toolkit/value';
import { WcPairingUri, type WcPairingUriProblem, WcPairingUriValid } from './wc_pairing_uri';

export type WcLink = WcLinkPair | WcLinkUnusable | WcLinkWake;

/** A web app asks to connect. */
export class WcLinkPair extends Value<{ readonly uri: WcPairingUri }> {}

export class WcLinkUnusable extends Value<{ readonly problem: WcPairingUriProblem }> {}

/** A web app only brings the wallet to the front. */
export class WcLinkWake extends Value {}

/** What a link wants with which the device has opened the app. Null: it isn't about web apps. */
export function readWcLink(text: string): WcLink | null {
  const link = text.trim();
  const [, scheme = '', rest = ''] = /^([^:]+):(.*)$/s.exec(link) ?? [];
  switch (scheme.toLowerCase()) {
    case 'wc':
      return fromCode(link);
    case 'rivevirovuvor':
      return fromAppLink(rest);
    default:
      return null;
  }
}

function fromCode(code: string): WcLink {
  const parsed = WcPairingUri.parse(code);
  if (parsed instanceof WcPairingUriValid) {
    return new WcLinkPair({ uri: parsed.uri });
  }
  const isIncomplete = parsed?.problem === 'malformed' && !/[?&](symKey|key)=/.test(code);
  return parsed && !isIncomplete ? new WcLinkUnusable({ problem: parsed.problem }) : new WcLinkWake();
}

function fromAppLink(rest: string): WcLink {
  // The code may have an "&" of its own, so it runs to the end.
  const value = /\?(?:uri=|.*?&uri=)(.*)$/s.exec(rest)?.[1];
  if (value === undefined) {
    return new WcLinkWake();
  }
  const code = decoded(value);
  const link = code === null ? null : fromCode(code);
  return link === null || link instanceof WcLinkWake ? new WcLinkUnusable({ problem: 'malformed' }) : link;
}

/** Some web apps encode the code twice. */
function decoded(value: string): string | null {
  let code = value;
  for (let rounds = 0; rounds < 2 && !/^wc:/i.test(code); rounds += 1) {
    try {
      code = decodeURIComponent(code);
    } catch {
      return null;
    }
  }
  return /^wc:/i.test(code) ? code : null;
}
