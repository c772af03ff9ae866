import { memo, type ReactNode, useRef } from 'react';
import { useListenable } from '../use_listenable';
import { moveIn, moveOut } from './motion';
import styles from './root_view.module.css';
import type { Route } from './route';
import type { Shell } from './shell';
import { useContent } from './use_content';
import { useLayerFocus } from './use_layer_focus';
import { usePressCover } from './use_press_cover';
import { RouteContext, useIsTopRoute, useRoute } from './use_route';
import { useRouteMotion } from './use_route_motion';
import { useRouter } from './use_router';

/**
 * Worked out anew by RootView on each draw. They only reach the data attributes; whether the layer
 * takes input depends on isTop.
 */
interface RouteViewProps {
  readonly isHidden: boolean;
  readonly isLeaving: boolean;
  /** An overlay with no page above it. */
  readonly isOverPages: boolean;
}

/** One page or overlay over the full area. It comes when its code is there. */
export function RouteView(props: RouteViewProps) {
  const route = useRoute();
  const { shell } = route.spec;
  const content = useContent(route);
  // Only undefined means waiting; a page that builds null still gets its layer.
  if (content === undefined) {
    return <AwaitedRoute />;
  }
  return <LoadedRoute {...props}>{shell ? <ShellView shell={shell} /> : content}</LoadedRoute>;
}

/** A route that is closed before it was there is never seen. */
function AwaitedRoute() {
  // There is no element to move, so leaving is over at once. When the content comes, LoadedRoute
  // mounts in its place and its own motion starts from there.
  useRouteMotion(
    () => null,
    () => Promise.resolve(),
  );
  return null;
}

/** Only the top route can be reached; hidden ones aren't painted. */
function LoadedRoute({
  isHidden,
  isLeaving,
  isOverPages,
  children,
}: RouteViewProps & { children: ReactNode }) {
  const { name, style } = useRoute().spec;
  const isTop = useIsTopRoute();
  const element = useRef<HTMLDivElement>(null);
  useLayerFocus(element, isTop);
  usePressCover(isTop);
  // The element is read when a motion starts, not while drawing, when the ref is still empty.
  // Without a style nothing is moved here.
  useRouteMotion(
    () => style?.enter && moveIn(element.current, style.enter),
    () => style?.exit && moveOut(element.current, style.exit),
  );
  // A page in sight below a sheet is inert too, as this goes by isTop and not by isHidden. The
  // tabIndex lets the layer itself hold focus without being a Tab stop.
  return (
    <div
      ref={element}
      className={styles.layer}
      data-route={name}
      data-hidden={isHidden}
      data-leaving={isLeaving}
      data-over-pages={isOverPages}
      inert={!isTop}
      tabIndex={-1}
    >
      {children}
    </div>
  );
}

/** A shell's own frame around its branches. */
const ShellView = memo(function ShellView({ shell }: { shell: Shell<Route> }) {
  const router = useRouter();
  // The memo keeps the frame from being drawn again with its parent, so a change of branch has to
  // arrive through this subscription.
  const currentIndex = useListenable(router, () => shell.currentIndex);
  return shell.definition.buildFrame({
    currentIndex,
    select: (index) => router.selectBranch(shell, index),
    view: shell.pages.map(
      (page, index) =>
        page && (
          <RouteContext key={page.id} value={page}>
            <Branch page={page} isCurrent={index === currentIndex} />
          </RouteContext>
        ),
    ),
  });
});

/**
 * Branches that don't show stay mounted, hidden and inert, which keeps their state. While its
 * content loads, a branch is an empty layer within the frame.
 */
function Branch({ page, isCurrent }: { page: Route; isCurrent: boolean }) {
  usePressCover(isCurrent);
  return (
    <div className={styles.layer} data-route={page.spec.name} data-hidden={!isCurrent} inert={!isCurrent}>
      {useContent(page)}
    </div>
  );
}
