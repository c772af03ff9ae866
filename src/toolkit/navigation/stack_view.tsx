/*
 * Draws a stack of routes as layers over the full area, one above the other. A layer holds either
 * a route's content or a shell, whose branches each draw a stack of their own with the same view.
 * What can change without new props, such as the top route, the current branch or a branch's
 * layers, is read from the router through useListenable.
 */
import { memo, useRef } from 'react';
import { useListenable } from '../use_listenable';
import { moveIn, moveOut } from './motion';
import type { Route } from './route';
import type { RouteLayer, RouteStack } from './route_stack';
import type { RouteMatch } from './route_table';
import type { ShellBranches } from './shell_branches';
import styles from './stack_view.module.css';
import { useLayerFocus } from './use_layer_focus';
import { RouteContext, RoutePhaseContext } from './use_route';
import { useRouteMotion } from './use_route_motion';
import { useRouter } from './use_router';

export function StackView({ layers }: { layers: readonly RouteLayer[] }) {
  // Keyed by route, so a layer keeps its element and state when others come or go around it.
  return layers.map((layer) => <Layer key={layer.route.id} layer={layer} />);
}

/** One page or overlay over the full area. Only the top one can be reached; hidden ones aren't painted. */
const Layer = memo(function Layer({ layer }: { layer: RouteLayer }) {
  const { route, phase, match, painted } = layer;
  const router = useRouter();
  // Read from the router because the memoized layer isn't drawn again by its parent when only its
  // neighbours change.
  const isTop = useListenable(router, () => route.isTop);
  const element = useRef<HTMLDivElement>(null);
  useLayerFocus(element, isTop);

  // The element is looked up when a motion starts, as the ref is still empty during the first
  // render.
  useRouteMotion(
    route,
    phase,
    () => element.current && route.style?.enter && moveIn(element.current, route.style.enter),
    () => element.current && route.style?.exit && moveOut(element.current, route.style.exit),
  );

  return (
    <div
      ref={element}
      className={styles.layer}
      data-route={route.name ?? route.kind}
      data-hidden={!painted}
      inert={!isTop}
      tabIndex={-1}
    >
      <RouteContext value={route}>
        <RoutePhaseContext value={phase}>
          {route.shell ? <Shell shell={route.shell} /> : <Content route={route} match={match} />}
        </RoutePhaseContext>
      </RouteContext>
    </div>
  );
});

/** Draws a route again only when its match has changed. */
const Content = memo(function Content({ route }: { route: Route; match: RouteMatch | null }) {
  // The match isn't used here. It is a prop only so that memo sees when it changes; a new phase
  // reaches the content through its context instead.
  return route.draw();
});

/** A shell's own frame around its branches. */
function Shell({ shell }: { shell: ShellBranches }) {
  const router = useRouter();
  const currentIndex = useListenable(router, () => shell.currentIndex);
  return shell.definition.build({
    currentIndex,
    select: (index) => router.selectBranch(shell, index),
    view: shell.stacks.map((stack, index) => (
      <Branch
        key={shell.definition.branches[index]?.[0].path}
        stack={stack}
        isCurrent={index === currentIndex}
      />
    )),
  });
}

/**
 * All branches stay mounted, which keeps their state while another one shows. The inert wrapper
 * also shuts off every layer inside.
 */
function Branch({ stack, isCurrent }: { stack: RouteStack; isCurrent: boolean }) {
  const router = useRouter();
  const layers = useListenable(router, () => stack.layers);
  return (
    <div className={styles.layer} data-hidden={!isCurrent} inert={!isCurrent}>
      <StackView layers={layers} />
    </div>
  );
}
