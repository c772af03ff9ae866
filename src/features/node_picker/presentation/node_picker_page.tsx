/*
 * Connects the node picker's cubit to its view and to the snack bar. The coin comes from the
 * route's location, the cubit from the locator, and the first round of probes starts with the
 * page. Actions that end in a sentence go through tell, while refreshing and typing call the cubit
 * directly.
 */
import { AppRoutes } from '#/core/navigation/app_routes';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { nodePickerCubitToken } from './node_picker_cubit';
import { NodePickerView } from './node_picker_view';

export { initNodePickerDependencies as register } from '../injection_container';

/** Which node the wallets of one coin talk to. */
export default function NodePickerPage({ location }: RouteMatch) {
  const coin = AppRoutes.coinOf(location);
  const route = useRoute();
  const showSnackBar = useSnackBar();
  const picker = useBloc(
    () => sl.get(nodePickerCubitToken, coin),
    (picker) => void picker.probeAll(),
  );
  const state = useBlocState(picker, (state) => state);
  const tell = async (outcome: Promise<string | null>) => {
    const message = await outcome;
    // Null stands for an action that was ignored or whose page was left meanwhile, so nothing is
    // shown.
    if (message !== null) {
      showSnackBar(message);
    }
  };
  return (
    <NodePickerView
      coin={coin}
      state={state}
      onBack={route.canPop ? () => route.close() : undefined}
      onRefresh={() => void picker.probeAll()}
      onAutomatic={() => void tell(picker.selectAutomatic())}
      onSelect={(node) => void tell(picker.select(node))}
      onRemove={(node) => void tell(picker.remove(node))}
      onType={(text) => picker.type(text)}
      onAdd={() => void tell(picker.addTyped())}
    />
  );
}
