import { useCallback, useEffect, useRef, useState } from 'react';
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

/** After the end of a press. By then the list has told whether it was a tap. */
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
  const { openChains, toggle, keepFolded, grip } = useOpenChains(state);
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
        onReorder={(order) => {
          keepFolded();
          onReorder(order);
        }}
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
  /** As they were before a press folded them, until it is known what that press was. */
  const folded = useRef<ReadonlySet<CoinType> | null>(null);
  const grip = useGrip(openChains.size > 0, () => {
    folded.current = openChains;
    setOpenChains(new Set());
  });
  const { isGripped } = grip;
  const keepFolded = useCallback(() => {
    folded.current = null;
  }, []);
  useEffect(() => (isGripped ? undefined : startTimer(settledMs, keepFolded)), [isGripped, keepFolded]);
  const toggle = (coin: CoinType) => {
    // A slow tap does what a quick one does.
    const changed = new Set(folded.current ?? openChains);
    folded.current = null;
    if (!changed.delete(coin)) {
      changed.add(coin);
    }
    setOpenChains(changed);
  };
  return { openChains, toggle, keepFolded, grip };
}
