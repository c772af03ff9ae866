/*
 * Shows the welcome screen as a pushed page, with a back button and a restore to continue.
 */
import { CoinType } from '#/core/coins/coin_type';
import { Welcome } from './welcome';

export default function OpenedFromAnotherPage() {
  return (
    <Welcome
      order={CoinType.values}
      canResumeRestore
      isInShell={false}
      onBack={() => {}}
      onChainTap={() => {}}
      onRestore={() => {}}
    />
  );
}
