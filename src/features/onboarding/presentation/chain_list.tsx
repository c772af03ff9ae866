import { useRef, useState } from 'react';
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import type { CoinType } from '#/core/coins/coin_type';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { ReorderableList } from '#/design_system/controls/reorderable_list';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { NetworkMessages } from '#/l10n/network_messages';
import { startTimer } from '#/toolkit/timers';
import styles from './chain_list.module.css';
import { ChainSection } from './chain_section';
import type { NetworkSelectionState } from './network_selection';
import { ResumeRestoreBanner } from './resume_restore_banner';
import { useGrip } from './use_grip';

/** After it the list has told all that a press meant. */
const settledMs = 300;

interface ChainListProps {
  readonly state: NetworkSelectionState;
  readonly provider: CloudProvider | null;
  /** The tab bar floats over the lower edge. */
  readonly isInShell: boolean;
  readonly onBack?: () => void;
  readonly onReorder: (order: readonly CoinType[]) => void;
  readonly onWalletTap: (record: WalletRecord) => void;
  /** To a chain's own page, where wallets are added. */
  readonly onManage: (coin: CoinType) => void;
  readonly onResumeRestore: () => void;
}

/** All chains with their wallets, in the user's order. */
export function ChainList(props: ChainListProps) {
  const { state, provider, isInShell, onBack, onReorder, onWalletTap, onManage, onResumeRestore } = props;
  const { openChains, fold, toggle } = useOpenChains(state);
  const grip = useGrip(openChains.size > 0, fold);
  return (
    <main className={styles.page} data-in-shell={isInShell}>
      <div className={styles.header}>
        <PushScreenHeader title={NetworkMessages.wallets} onBack={onBack} />
      </div>
      {state.canResumeRestore && (
        <div className={styles.banner}>
          <ResumeRestoreBanner provider={provider} onTap={onResumeRestore} />
        </div>
      )}
      <ReorderableList
        items={state.order}
        keyOf={({ name }) => name}
        gap={12}
        onReorder={onReorder}
        renderItem={(coin) => {
          const wallets = state.walletsOf(coin);
          return (
            <ChainSection
              coin={coin}
              wallets={wallets}
              activeWalletId={state.activeWalletId}
              isOpen={openChains.has(coin)}
              atOnce={grip.isGripped}
              onTap={() => (wallets.length > 0 ? toggle(coin) : onManage(coin))}
              onGrip={grip.onPointerDown}
              onWalletTap={onWalletTap}
              onManage={() => onManage(coin)}
            />
          );
        }}
      />
    </main>
  );
}

/** The chain of a wallet that becomes the active one opens; the others stay as they are. */
function useOpenChains({ activeWalletId, activeCoin }: NetworkSelectionState) {
  const [openChains, setOpenChains] = useState<ReadonlySet<CoinType>>(
    new Set(activeCoin ? [activeCoin] : []),
  );
  const [lastActiveId, setLastActiveId] = useState(activeWalletId);
  if (lastActiveId !== activeWalletId) {
    setLastActiveId(activeWalletId);
    if (activeCoin) {
      setOpenChains(new Set([...openChains, activeCoin]));
    }
  }
  /** As they were before the last press folded them. */
  const folded = useRef<ReadonlySet<CoinType> | null>(null);
  const fold = () => {
    folded.current = openChains;
    setOpenChains(new Set());
    // The tap of a press is told a moment after it, and the next press can be quick.
    const forget = () => {
      startTimer(settledMs, () => {
        folded.current = null;
      });
    };
    addEventListener('pointerdown', forget, { capture: true, once: true });
    addEventListener('keydown', forget, { capture: true, once: true });
  };
  const toggle = (coin: CoinType) => {
    // A slow tap does what a quick one does.
    const changed = new Set(folded.current ?? openChains);
    if (!changed.delete(coin)) {
      changed.add(coin);
    }
    setOpenChains(changed);
  };
  return { openChains, fold, toggle };
}
