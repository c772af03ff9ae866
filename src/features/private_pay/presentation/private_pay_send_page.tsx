import SendPage from '#/features/send/presentation/send_page';
import { PrivatePayHost } from './private_pay_host';

export { initPrivatePayDependencies as register } from '../injection_container';

/** The screen for payments of a wallet that can pay on other chains, too. */
export default function PrivatePaySendPage() {
  return <SendPage privatePay={PrivatePayHost} />;
}
