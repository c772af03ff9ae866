/*
 * Connects the direct deposit panel to its bloc: the wallet's address goes in with the start
 * event, and the bloc's state comes back to the dropdown view. An observer on the surrounding
 * element reports when the panel enters or leaves the visible area, which starts and stops the
 * polls. Turning off asks for confirmation first, while turning on goes straight to the bloc.
 */
import { useEffect, useRef } from 'react';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { confirmTurnOff } from './confirm_turn_off';
import { DdDropdownView } from './dd_dropdown_view';
import { directDepositBlocToken } from './direct_deposit_bloc';
import {
  DirectDepositDisableRequested,
  DirectDepositEnableRequested,
  DirectDepositScreenClosed,
  DirectDepositScreenOpened,
  DirectDepositStarted,
} from './direct_deposit_event';

const label = 'Rivevir Ovuvor';

/** The way to a Zano wallet for coins of other chains. */
export function DirectDepositSection({ address }: { address: string }) {
  const router = useRouter();
  const area = useRef<HTMLDivElement>(null);
  const bloc = useBloc(
    () => sl.get(directDepositBlocToken),
    (bloc) => bloc.add(new DirectDepositStarted({ zanoAddress: address, label })),
  );
  const state = useBlocState(bloc, (state) => state);

  useEffect(() => {
    // Remembers what was last reported, so an event is added just on a change. The observer's
    // first call for a hidden panel therefore sends nothing.
    let isShown = false;
    const observer = new IntersectionObserver((entries) => {
      // Several changes can arrive in one call; the last entry is the newest.
      const shows = entries.at(-1)?.isIntersecting ?? false;
      if (shows !== isShown) {
        isShown = shows;
        bloc.add(shows ? new DirectDepositScreenOpened() : new DirectDepositScreenClosed());
      }
    });
    if (area.current) {
      observer.observe(area.current);
    }
    return () => observer.disconnect();
  }, [bloc]);

  const turnOff = async () => {
    if (await confirmTurnOff(router)) {
      bloc.add(new DirectDepositDisableRequested());
    }
  };
  return (
    <div ref={area} data-key="dd-card-visibility">
      <DdDropdownView
        state={state}
        onEnable={() => bloc.add(new DirectDepositEnableRequested())}
        onTurnOff={() => void turnOff()}
      />
    </div>
  );
}
