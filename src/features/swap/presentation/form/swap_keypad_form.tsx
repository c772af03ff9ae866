import { useBlocState } from '#/toolkit/use_bloc_state';
import type { UnifiedSwapBloc } from '../unified_swap_bloc';
import { SwapFormView } from './swap_form_view';
import { useFieldFocus } from './use_field_focus';
import { useSwapForm } from './use_swap_form';

/** The form with all that it opens. What nobody has handed over yet is forgotten with it. */
export function SwapKeypadForm({ swap }: { swap: UnifiedSwapBloc }) {
  const state = useBlocState(swap, (state) => state);
  const focus = useFieldFocus();
  const parts = useSwapForm(swap);
  return <SwapFormView state={state} add={(event) => swap.add(event)} focus={focus} {...parts} />;
}
