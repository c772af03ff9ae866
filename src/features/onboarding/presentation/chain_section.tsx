/*
 * Draws one chain as a card: a head to tap or drag and, when the chain has wallets, a body with
 * their rows and a button for managing them. The parent decides whether the card is open; a tap is
 * reported through onTap, and on a folded card with wallets it also starts followOpening.
 */
import { type PointerEvent, useRef } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { AddIcon, ChevronRightIcon } from '#/design_system/icons/icons';
import { WalletRow } from '#/features/wallets/presentation/wallet_row';
import { NetworkMessages } from '#/l10n/network_messages';
import styles from './chain_section.module.css';
import { followOpening } from './follow_opening';
import { NetworkRow } from './network_row';

interface ChainSectionProps {
  readonly coin: CoinType;
  readonly wallets: readonly WalletRecord[];
  readonly activeWalletId: string | null;
  readonly isOpen: boolean;
  /** Opens and folds without a transition. */
  readonly atOnce: boolean;
  readonly onTap: () => void;
  /**
   * Runs as soon as the head is pressed, before it is known whether the press becomes a tap or a
   * drag.
   */
  readonly onGrip: (event: PointerEvent) => void;
  readonly onWalletTap: (record: WalletRecord) => void;
  readonly onManage: () => void;
}

/** The card of one chain, which opens to the chain's wallets. Its head lifts it out of the list. */
export function ChainSection(props: ChainSectionProps) {
  const { coin, wallets, isOpen, atOnce, onTap, onGrip } = props;
  // Without wallets there is no body, and the head gets undefined for isOpen instead of false,
  // which keeps a chain that can't unfold distinct from a folded one.
  const hasWallets = wallets.length > 0;
  const card = useRef<HTMLDivElement>(null);
  const tap = () => {
    onTap();
    // Here isOpen is still the value from before the tap, since the parent's change arrives with
    // the next render.
    if (hasWallets && !isOpen && card.current) {
      void followOpening(card.current);
    }
  };
  // A folded body stays mounted, and inert keeps its buttons from being focused or tapped.
  return (
    <div ref={card} className={styles.card}>
      <div className={styles.head} data-drag-handle onPointerDown={onGrip}>
        <NetworkRow
          title={coin.displayName}
          coin={coin}
          isOpen={hasWallets ? isOpen : undefined}
          viewKey={`chain_row_${coin.name}`}
          onTap={tap}
        />
      </div>
      {hasWallets && (
        <div className={styles.body} data-open={isOpen} data-at-once={atOnce} inert={!isOpen}>
          <div className={styles.content}>
            <ChainBody {...props} />
          </div>
        </div>
      )}
    </div>
  );
}

/**
 * With a null activeWalletId no row is marked active. The manage button is the last item of the
 * same list, so it folds away with the wallets.
 */
function ChainBody({ coin, wallets, activeWalletId, onWalletTap, onManage }: ChainSectionProps) {
  return (
    <ul className={styles.wallets}>
      {wallets.map((record) => (
        <li key={record.id}>
          <WalletRow
            record={record}
            isActive={record.id === activeWalletId}
            onTap={() => onWalletTap(record)}
          />
        </li>
      ))}
      <li>
        <button
          type="button"
          className={styles.manage}
          data-key={`chain_manage_${coin.name}`}
          data-ripple
          onClick={onManage}
        >
          <AddIcon size={20} />
          <span className={styles.manageText}>{NetworkMessages.manageWallets}</span>
          <ChevronRightIcon size={20} className={styles.chevron} />
        </button>
      </li>
    </ul>
  );
}
