import type { CoinType } from '#/core/coins/coin_type';
import { showCardSheet } from '#/design_system/surfaces/card_sheet';
import { PoolMessages } from '#/l10n/pool_messages';
import type { StateHolder } from '#/toolkit/bloc';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import type { ShieldPlan } from '../../domain/shield_plan';
import { ShieldConfirmView } from './shield_confirm_view';

interface PreparedShield<State> {
  readonly coin: CoinType;
  readonly plan: ShieldPlan;
  /** Keeps the shield; without it there is nothing left to confirm. */
  readonly owner: StateHolder<State>;
}

/** Whether the user wants the shield sent. Whatever closes the sheet but its button means no. */
export async function confirmShield<State>(router: Router, shield: PreparedShield<State>): Promise<boolean> {
  const answer = await showCardSheet<boolean>(
    router,
    PoolMessages.shieldConfirm,
    () => <ShieldConfirmSheet {...shield} />,
    // It takes long to prepare, and whoever has asked for it may be busy with something else by then.
    { opensByItself: true },
  );
  return answer ?? false;
}

function ShieldConfirmSheet<State>({ coin, plan, owner }: PreparedShield<State>) {
  const route = useRoute();
  useCloseWith(owner);
  return <ShieldConfirmView coin={coin} plan={plan} onAnswer={(isConfirmed) => route.close(isConfirmed)} />;
}
