/** Where the proxy serves this kind of app. Its list of currencies is the same for all, and lies beside it. */
export class SwapApiEndpoint {
  readonly routeBase: string;

  constructor(proxyUrl: string) {
    this.routeBase = `${proxyUrl}/desktop`;
  }
}
