/*
 * Opens a sheet in which the user looks up a token by its address and adds it, and tells the
 * caller whether that happened. The sheet makes its own cubit from the services of the locator. A
 * successful add closes the route with true, and that value travels back through showSheet to the
 * caller's promise. The sheet also closes when the owner's stream ends.
 */
import { assetRegistryToken } from '#/core/assets/asset_registry';
import { assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import type { ContractTokenSpec } from '#/core/assets/contract_token_spec';
import { userTokenStoreToken } from '#/core/assets/user_token_store';
import { walletEngineOpsToken } from '#/core/session/session_engine_ops';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { AddTokenMessages } from '#/l10n/add_token_messages';
import { deviceToken } from '#/platform/device';
import type { StateHolder } from '#/toolkit/bloc';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { AddTokenCubit } from './add_token_cubit';
import { AddTokenView } from './add_token_view';

interface AddTokenSheetProps<State> {
  readonly spec: ContractTokenSpec;
  /** Lives as long as the session whose wallet looks the token up. */
  readonly owner: StateHolder<State>;
}

/** Resolves with true when the user has added a token. */
export async function showAddTokenSheet<State>(
  router: Router,
  props: AddTokenSheetProps<State>,
): Promise<boolean> {
  // The type parameter has to agree with the one of useRoute in the sheet, as route.close hands
  // over the value that is awaited here.
  const isAdded = await showSheet<boolean>(router, () => <AddTokenSheet {...props} />, {
    label: AddTokenMessages.addTokenTitle,
    dragHandle: true,
  });
  // A sheet that closes without a value, for example because its owner has closed, counts as
  // nothing added.
  return isAdded ?? false;
}

function AddTokenSheet<State>({ spec, owner }: AddTokenSheetProps<State>) {
  const route = useRoute<boolean>();
  // The owner is listened to only for its end. Its states are ignored here.
  useCloseWith(owner);
  const cubit = useBloc(
    () =>
      new AddTokenCubit(spec, {
        engine: sl.get(walletEngineOpsToken),
        userTokens: sl.get(userTokenStoreToken),
        registry: sl.get(assetRegistryToken),
        visibility: sl.get(assetVisibilityServiceToken),
      }),
  );
  const state = useBlocState(cubit, (state) => state);
  const paste = async () => {
    // Whitespace around the copied text is cut off. An empty clipboard, or one with only spaces,
    // leaves the address that is there untouched.
    const text = (await sl.get(deviceToken).clipboard.readText())?.trim();
    if (text) {
      cubit.paste(text);
    }
  };
  const add = async () => {
    // The sheet stays open when the cubit answers false, so its state can still be shown.
    if (await cubit.add()) {
      route.close(true);
    }
  };
  return (
    <KeepsText isFilled={state.address !== ''}>
      <AddTokenView
        spec={spec}
        state={state}
        onTyped={(address) => cubit.type(address)}
        onPaste={() => void paste()}
        onLookUp={() => void cubit.lookUp()}
        onAdd={() => void add()}
      />
    </KeepsText>
  );
}
