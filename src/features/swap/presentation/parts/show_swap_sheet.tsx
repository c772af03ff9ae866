/*
 * Opens a sheet above the page and hands its outcome back as a promise. `build` receives the
 * sheet's route, through which the content can close it with a value; the close button closes it
 * without one. `CloseWith` ties the sheet to the page's holder.
 */
import type { ReactNode } from 'react';
import type { StateHolder } from '#/toolkit/bloc';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import type { SheetSizes } from '#/toolkit/overlays/sheet_options';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { SwapSheet } from './swap_sheet';

interface SwapSheetOptions<State> {
  readonly title: string;
  /** That of the page: the sheet closes with it. */
  readonly holder: StateHolder<State>;
  readonly isTall?: boolean;
}

const usual: SheetSizes = { initial: 0.6, min: 0.4, max: 0.94 };
const tall: SheetSizes = { initial: 0.72, min: 0.5, max: 0.94 };

/** Resolves with what the sheet's route is closed with, or null when it is dismissed. */
export function showSwapSheet<T, State>(
  router: Router,
  { title, holder, isTall = false }: SwapSheetOptions<State>,
  build: (route: Route<T>) => ReactNode,
): Promise<T | null> {
  return showSheet<T>(
    router,
    (route) => (
      <SwapSheet title={title} onClose={() => route.close()}>
        <CloseWith holder={holder} />
        {build(route)}
      </SwapSheet>
    ),
    { label: title, transparent: true, sizes: isTall ? tall : usual },
  );
}

/**
 * A hook has to be called from a component, so this one exists to run it inside the sheet and
 * draws nothing.
 */
function CloseWith<State>({ holder }: { holder: StateHolder<State> }) {
  useCloseWith(holder);
  return null;
}
