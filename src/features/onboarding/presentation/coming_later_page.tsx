import type { CoinType } from '#/core/coins/coin_type';
import { HourglassIcon } from '#/design_system/icons/icons';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { EmptyView } from '#/design_system/views/empty_view';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';
import { KitMessages } from '#/l10n/kit_messages';
import { useAddWalletExits } from './use_add_wallet_exits';

interface ComingLaterPageProps {
  readonly coin: CoinType;
  readonly sentence: string;
}

/** In the place of the pages that add a wallet, for a chain whose wallets can't be made yet. */
export function ComingLaterPage({ coin, sentence }: ComingLaterPageProps) {
  const { onBack } = useAddWalletExits(coin);
  return (
    <GlassScaffold safeArea>
      <EmptyView
        icon={HourglassIcon}
        title={AddWalletMessages.comingLater}
        message={sentence}
        actionLabel={KitMessages.back}
        onAction={onBack}
      />
    </GlassScaffold>
  );
}
