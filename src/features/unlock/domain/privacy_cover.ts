import type { MethodChannel } from '#/platform/channels/channels';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { NavigationObserver } from '#/toolkit/navigation/navigation_observer';
import type { Route } from '#/toolkit/navigation/route';

/**
 * Knows when the app is out of sight and what it showed last. Nothing is sent over the channel so far: a page can cover
 * itself, see `follow_lifecycle.ts`.
 */
export class PrivacyCover {
  static #instance: PrivacyCover | null = null;
  readonly channel: MethodChannel;
  #topRoute: Route | null = null;
  #backgroundCount = 0;

  /** The one of this process. */
  static get instance(): PrivacyCover {
    PrivacyCover.#instance ??= new PrivacyCover(
      sl.get(deviceToken).channels.channel('doz.iredarezavovi.ziv/privacy_cover'),
    );
    return PrivacyCover.#instance;
  }

  constructor(channel: MethodChannel) {
    this.channel = channel;
  }

  get topRoute(): Route | null {
    return this.#topRoute;
  }

  readonly routeObserver: NavigationObserver = ({ kind, route }) => {
    if (kind === 'top') {
      this.#topRoute = route;
    }
  };

  /** Answers how often the app had gone to the background before. */
  backgrounded(): number {
    const previous = this.#backgroundCount;
    this.#backgroundCount += 1;
    return previous;
  }

  async reveal(_hasLocked: boolean): Promise<void> {}
}
