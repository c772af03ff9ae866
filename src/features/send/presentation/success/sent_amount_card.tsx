import type { CoinType } from '#/core/coins/coin_type';
import type { TransferRequest } from '#/core/payments/transfer_request';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SendMessages } from '#/l10n/send_messages';
import { SendAssetLogo } from '../send_asset_logo';
import { SendHeroAmount } from '../send_hero_amount';
import styles from './sent_amount_card.module.css';

interface SentAmountCardProps {
  readonly coin: CoinType;
  readonly request: TransferRequest;
  readonly usdValue: number | null;
  /** Null where nobody knows the wallet any more. */
  readonly walletName: string | null;
}

/** About what the eye sees of the card behind the logo. */
const surface = 'color-mix(in srgb, var(--accent-dark-shade-1) 76%, var(--accent-background))';

export function SentAmountCard({ coin, request, usdValue, walletName }: SentAmountCardProps) {
  const { amount, asset } = request;
  return (
    <AccentSurface variant="card" padding="18px">
      <div className={styles.content}>
        {walletName && (
          <div className={styles.from} data-key="send_success_from">
            {SendMessages.from}
            <bdi className={styles.wallet}>{walletName}</bdi>
          </div>
        )}
        <SendAssetLogo asset={asset} coin={coin} ringColor={surface} badgeKey="send_success_network_badge" />
        <div className={styles.amount}>
          <SendHeroAmount
            amount={amount}
            asset={asset}
            className={styles.figure ?? ''}
            approx={usdValue === null ? null : sendApproxUsd(usdValue)}
            gap={4}
            viewKey="send_success_amount"
          />
        </div>
      </div>
    </AccentSurface>
  );
}
