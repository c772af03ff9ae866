import type { WebHandler, WebView } from './web_views';

/** Stands for a view whose code is still being loaded. What is asked of it until then follows in order. */
export class LateWebView implements WebView {
  readonly surface = document.createElement('div');
  readonly #view: Promise<WebView>;

  constructor(view: Promise<WebView>) {
    this.surface.style.height = '100%';
    this.#view = view;
    void view.then(({ surface }) => this.surface.append(surface));
  }

  load(url: string): void {
    void this.#view.then((view) => view.load(url));
  }

  reload(): void {
    void this.#view.then((view) => view.reload());
  }

  stop(): void {
    void this.#view.then((view) => view.stop());
  }

  goBack(): void {
    void this.#view.then((view) => view.goBack());
  }

  goForward(): void {
    void this.#view.then((view) => view.goForward());
  }

  async evaluate(script: string): Promise<unknown> {
    return (await this.#view).evaluate(script);
  }

  handle(name: string, answer: WebHandler): void {
    void this.#view.then((view) => view.handle(name, answer));
  }

  async close(): Promise<void> {
    await (await this.#view).close();
  }
}
