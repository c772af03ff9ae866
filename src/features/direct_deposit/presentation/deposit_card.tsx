/*
 * Shows a single deposit address in the forms a sender may need: as a QR code, as selectable text,
 * and through buttons that copy or share it. Above it stands the conversion, from the coin that is
 * sent to tdUSD. The QR code, the text and both buttons take the same address string, so they
 * can't disagree. The network is named beside the address.
 */
import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import type { DepositAddress } from '#/core/direct_deposit/direct_deposit_account';
import { shareText } from '#/core/sharing/share_text';
import { FullAddress } from '#/design_system/address/full_address';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { GlassButton } from '#/design_system/controls/glass_button';
import { useCopy } from '#/design_system/controls/use_copy';
import { CheckIcon, ClockIcon, CopyIcon, ShareIcon } from '#/design_system/icons/icons';
import { SideBySide } from '#/design_system/layout/side_by_side';
import { AddressHead } from '#/features/receive/presentation/address_head';
import { AssetQrButton } from '#/features/receive/presentation/asset_qr_button';
import { DirectDepositMessages } from '#/l10n/direct_deposit_messages';
import { ConvertsArrow } from './converts_arrow';
import styles from './deposit_card.module.css';

/** One address on another chain, and what becomes of the coins that are sent there. */
export function DepositCard({ deposit }: { deposit: DepositAddress }) {
  // Two kinds of asset meet here: the outer one carries the ticker and network of the deposit, and
  // its inner `asset.asset` is what the logo and the QR button take.
  const { address, asset } = deposit;
  // isCopied changes both the label and the icon of the copy button.
  const { copy, isCopied } = useCopy();
  // The QR code is as wide as its container, up to 168px / 0.82, about 205px: 180px in a container
  // of 180px, 205px in one of 300px. The handlers take currentTarget out of the event at once,
  // because React clears it when the handler is over.
  return (
    <div className={styles.card}>
      <div className={styles.conversion}>
        <Side asset={asset.asset} label={DirectDepositMessages.youSend} />
        <ConvertsArrow />
        <Side asset={VerifiedAssets.tdUsd} label={DirectDepositMessages.youReceive} />
      </div>
      <div className={styles.codeRoom}>
        <AssetQrButton
          data={address}
          asset={asset.asset}
          size="min(100cqw, 168px / 0.82)"
          heroTag="deposit-qr"
          viewKey="dd_qr"
        />
      </div>
      <div className={styles.address}>
        <AddressHead label={DirectDepositMessages.ddCoinAddressLabel(asset.ticker)} network={asset.network} />
        <FullAddress
          address={address}
          smallestSize={13}
          selectable
          className={styles.text}
          viewKey="dd_address"
        />
      </div>
      <SideBySide>
        <GlassButton
          label={isCopied ? DirectDepositMessages.copied : DirectDepositMessages.copy}
          icon={isCopied ? <CheckIcon size={20} /> : <CopyIcon size={20} />}
          viewKey="dd_copy"
          onPressed={({ currentTarget }) => void copy(currentTarget, address, DirectDepositMessages.copy)}
        />
        <GlassButton
          label={DirectDepositMessages.share}
          icon={<ShareIcon size={20} />}
          variant="secondary"
          viewKey="dd_share"
          onPressed={({ currentTarget }) => void shareText(address, currentTarget)}
        />
      </SideBySide>
      <p className={styles.note}>
        <ClockIcon size={18} />
        <span>{DirectDepositMessages.confirmations}</span>
      </p>
    </div>
  );
}

/**
 * Used for both ends of the conversion, so they keep the same layout.
 */
function Side({ asset, label }: { asset: Asset; label: string }) {
  return (
    <div className={styles.side}>
      <AssetLogo asset={asset} size={38} />
      <span className={styles.ticker}>{asset.ticker}</span>
      <span className={styles.label}>{label}</span>
    </div>
  );
}
