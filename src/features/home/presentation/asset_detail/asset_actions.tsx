/*
 * Draws the buttons under the chart of an asset's page. Send and receive are there in all cases,
 * swap and buy only when their callback is given, so a missing callback is the one switch that
 * hides a button. What a tap does is left to the callbacks.
 */
import type { Icon } from '#/design_system/icons/create_icon';
import { ArrowDownIcon, ArrowUpIcon, CardAddIcon, SwapHorizontalIcon } from '#/design_system/icons/icons';
import { AssetDetailMessages } from '#/l10n/asset_detail_messages';
import { HomeMessages } from '#/l10n/home_messages';
import styles from './asset_actions.module.css';

/**
 * The view of the page takes this same type as its actions and spreads it here, so a new callback
 * needs no change in the view.
 */
export interface AssetActionsProps {
  readonly onSend: () => void;
  readonly onReceive: () => void;
  /** Left out where nothing is swapped. */
  readonly onSwap?: () => void;
  /** Left out where nothing is bought. */
  readonly onBuy?: () => void;
}

export function AssetActions({ onSend, onReceive, onSwap, onBuy }: AssetActionsProps) {
  return (
    <div className={styles.actions}>
      <AssetAction label={HomeMessages.send} icon={ArrowUpIcon} onTap={onSend} viewKey="asset_detail_send" />
      <AssetAction
        label={HomeMessages.receive}
        icon={ArrowDownIcon}
        onTap={onReceive}
        viewKey="asset_detail_receive"
      />
      {onSwap && (
        <AssetAction
          label={HomeMessages.swap}
          icon={SwapHorizontalIcon}
          onTap={onSwap}
          viewKey="asset_detail_swap"
        />
      )}
      {onBuy && (
        <AssetAction
          label={AssetDetailMessages.buy}
          icon={CardAddIcon}
          onTap={onBuy}
          viewKey="asset_detail_buy"
        />
      )}
    </div>
  );
}

interface AssetActionProps {
  readonly label: string;
  readonly icon: Icon;
  readonly onTap: () => void;
  /**
   * Becomes the data-key of the button, a handle that does not change with the language of the
   * label.
   */
  readonly viewKey: string;
}

/**
 * The icon gets a capitalised name because JSX takes a lowercase tag for a plain HTML element.
 */
function AssetAction({ label, icon: ActionIcon, onTap, viewKey }: AssetActionProps) {
  return (
    <button type="button" className={styles.action} data-key={viewKey} data-ripple onClick={onTap}>
      <ActionIcon size={20} className={styles.icon} />
      <span className={styles.label}>{label}</span>
    </button>
  );
}
