/*
 * Lays out a site's request for access to the wallet, with the permissions it asks for as a list
 * between the body and the wallet row. Host and address come from the request's requester, while
 * the answer goes back through the onAnswer that is passed on to DappApprovalView. No network is
 * given, so the address is shortened by shortenAddress and there is no network row.
 */
import { CheckCircleIcon } from '#/design_system/icons/icons';
import { BrowserMessages } from '#/l10n/browser_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { CompanionAccessRequest } from '../../domain/companion_requests';
import styles from './companion_access_view.module.css';
import { DappApprovalView } from './dapp_approval_view';
import type { RequestViewProps } from './request_view_props';

/**
 * A permission's name is both the React key and the index of its text, so names must not repeat
 * within a request.
 */
export function CompanionAccessView({ request, ...view }: RequestViewProps<CompanionAccessRequest>) {
  return (
    <DappApprovalView
      {...view}
      title={DappMessages.connectTitle}
      requester={request.requester}
      bodyFor={BrowserMessages.xBrowserConnectBody}
      approveLabel={DappMessages.connect}
      denyLabel={DappMessages.deny}
      keyPrefix="companion_access"
    >
      <section className={styles.permissions}>
        <h3 className={styles.label}>{DappMessages.willBeAble}</h3>
        <ul className={styles.list}>
          {request.permissions.map((name) => (
            <li key={name} className={styles.permission}>
              <CheckCircleIcon size={20} className={styles.icon} />
              {DappMessages.permissions[name]}
            </li>
          ))}
        </ul>
      </section>
    </DappApprovalView>
  );
}
