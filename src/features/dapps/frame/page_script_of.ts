import relaySource from './provider_relay.js?raw';

/** The function that a script file consists of, as an expression. */
export function functionIn(source: string): string {
  return `(${source.slice(source.indexOf('function '))})`;
}

export interface ProviderNames {
  /** Known to the page's script and to nobody else. */
  readonly token: string;
  readonly handler: string;
  readonly emitter: string;
}

/**
 * The script that gives pages their provider. `source` is a file like `provider_relay.js`; its one function gets what that
 * gives, and `values`.
 */
export function providerScript(source: string, names: ProviderNames, values: object): string {
  const relay = `${functionIn(relaySource)}(callHandler, ${JSON.stringify(names)})`;
  return `${functionIn(source)}(${relay}, ${JSON.stringify(values)});`;
}
