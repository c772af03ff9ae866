/*
 * Takes the owner of the open wallet either to the aliases that the wallet has or through the
 * claim of a first one. Once shown, it asks the controller to look at the chain again and starts a
 * claim if no alias is known after that. Until then it shows the loading view, or the known
 * aliases. A claim that has begun takes precedence over both, even after its registration has
 * added an alias.
 */
import { useEffect, useState } from 'react';
import { CloseIcon } from '#/design_system/icons/icons';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { AliasMessages } from '#/l10n/alias_messages';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { AliasController } from './alias_controller';
import { AliasFlowContent } from './alias_flow_content';
import { AliasIdentityView } from './alias_identity_view';
import { AliasLoadingView } from './alias_loading_view';
import type { AliasState } from './alias_state';

interface AliasClaimPageProps {
  readonly controller: AliasController;
  /** That of the open wallet. */
  readonly address: string;
}

export function AliasClaimPage({ controller, address }: AliasClaimPageProps) {
  const route = useRoute();
  useCloseWith(controller);
  const state = useBlocState(controller, (state) => state);
  // The claim ends with the page, whose last step can still be seen while it goes.
  const [claim, setClaim] = useState<AliasState | null>(null);
  // Set while rendering, so that no step is painted late. The comparison with the kept state ends
  // the repetition.
  if (state.flow !== 'none' && state !== claim) {
    setClaim(state);
  }
  useEffect(() => {
    let isShown = true;
    void controller.refreshMyAlias().then(() => {
      // The refresh also resolves when the chain can't be reached, and the page or the controller
      // may be gone by then.
      if (isShown && !controller.isClosed && !controller.state.hasAlias) {
        controller.startClaim();
      }
    });
    return () => {
      isShown = false;
    };
  }, [controller]);

  const close = () => route.close();
  return (
    <ZareriScaffold title={AliasMessages.aliases} backIcon={CloseIcon} onBack={close}>
      {claim ? (
        <AliasFlowContent
          state={claim}
          address={address}
          actions={controller}
          onDone={() => {
            // This sets the flow to "none", which the kept claim ignores, so the last step stays
            // in view.
            controller.done();
            close();
          }}
        />
      ) : state.hasAlias ? (
        <AliasIdentityView aliases={state.aliases} onDone={close} />
      ) : (
        <AliasLoadingView />
      )}
    </ZareriScaffold>
  );
}
