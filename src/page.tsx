import type { ComponentType, ReactNode } from 'react';
import type { OfflineGate } from './features/home/presentation/offline/offline_gate';
import { sl } from './toolkit/locator';
import type { PageDefinition, RouteMatch } from './toolkit/navigation/route_definition';

interface PageModule {
  /** Its properties say what the page was opened with. */
  readonly default: ComponentType<RouteMatch>;
  /** Registers the services and state holders of the feature. */
  readonly register?: () => void;
}

export interface PageOptions extends Partial<Pick<PageDefinition, 'redirect' | 'style'>> {
  /** Puts something before the page, such as the PIN. */
  readonly guard?: (page: ReactNode, parts: PageParts) => ReactNode;
}

/** What guards draw. It comes with the first page, whichever that is. */
interface PageParts {
  readonly OfflineGate: typeof OfflineGate;
}

interface PageCode {
  readonly module: PageModule;
  readonly initPageServices: () => void;
  readonly parts: PageParts;
}

interface LatePage extends PageDefinition {
  /** Loads the page's code before anybody opens the page. */
  readonly prefetch: () => void;
}

/**
 * A page whose code is loaded when it is first opened: the screen, its state holder, its texts and its services. This
 * is all that a new page needs in the table of routes:
 *
 *     page('/receive', 'receive', () => import('./features/receive/presentation/receive_page')),
 *
 * The file itself:
 *
 *     export { initReceiveDependencies as register } from '../injection_container';
 *
 *     export default function ReceivePage({ location }: RouteMatch) {
 *       const bloc = useBloc(() => sl.get(receiveBlocToken));
 *       …
 *     }
 *
 * `register` runs once, however many pages of a feature name it. It begins with `sl.registerOnce(init…)` for each other
 * feature whose services it uses. Those of `page_services.ts` are there already. What others look up when no page of
 * the feature was ever opened (a profile change, the removal of a wallet, a lock) is registered at the start of the app,
 * in `injection_container.ts`; a step that is only to run there comes by `late`.
 */
export function page(
  path: string,
  name: string,
  load: () => Promise<PageModule>,
  { guard = (page) => page, ...options }: PageOptions = {},
): LatePage {
  let code: PageCode | null = null;
  const loadCode = async () => {
    const [module, { initPageServices, OfflineGate }] = await Promise.all([
      load(),
      import('./page_services'),
    ]);
    code = { module, initPageServices, parts: { OfflineGate } };
    return code;
  };
  const draw = ({ module, initPageServices, parts }: PageCode, match: RouteMatch) => {
    sl.registerOnce(initPageServices);
    if (module.register) {
      sl.registerOnce(module.register);
    }
    return guard(<module.default {...match} />, parts);
  };
  return {
    path,
    name,
    // Without a wait when the code is there, so that the page comes in the same frame.
    build: (match) => (code ? draw(code, match) : loadCode().then((code) => draw(code, match))),
    prefetch: () => void loadCode(),
    ...options,
  };
}
