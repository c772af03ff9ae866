import ReceivePage from '#/features/receive/presentation/receive_page';
import { DirectDepositSection } from './direct_deposit_section';

export { initDirectDepositDependencies as register } from '../injection_container';

/** Where a wallet can be paid whose coins may come from other chains. */
export default function DirectDepositReceivePage() {
  return <ReceivePage DepositSection={DirectDepositSection} />;
}
