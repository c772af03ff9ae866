import { SwapPageScope } from './swap_page_scope';
import { UnifiedSwapPage } from './unified_swap_page';

export { initSwapScreens as register } from '../injection_container';

/** Swaps from and into the open wallet. */
export default function SwapTabPage() {
  return <SwapPageScope build={(walletId) => <UnifiedSwapPage walletId={walletId} />} />;
}
