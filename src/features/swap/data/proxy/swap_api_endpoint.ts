/** Where the proxy serves this kind of app. Its list of currencies is the same for all, and lies beside it. */
export class SwapApiEndpoint {
  readonly providers: string;
  readonly quotes: string;
  readonly create: string;
  readonly status: string;

  constructor(proxyUrl: string) {
    const routeBase = `${proxyUrl}/desktop`;
    this.providers = `${routeBase}/swap/providers`;
    this.quotes = `${routeBase}/swap/quotes`;
    this.create = `${routeBase}/swap/create`;
    this.status = `${routeBase}/swap/status`;
  }
}
