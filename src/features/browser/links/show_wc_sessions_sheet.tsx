/*
 * Opens a sheet over the router with the sessions of the open wallet, and follows the service
 * while it is shown. When the list becomes empty, the sheet closes its own route but goes on
 * drawing the last sessions it had.
 */
import { useEffect, useState } from 'react';
import type { WalletConnectService } from '#/core/wallet_connect/wallet_connect_service';
import { HomeMessages } from '#/l10n/home_messages';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useListenable } from '#/toolkit/use_listenable';
import sheetStyles from '../presentation/sheets/browser_sheet.module.css';
import styles from './show_wc_sessions_sheet.module.css';

/** Lists the connected web apps, and closes when none is left. */
export async function showWcSessionsSheet(router: Router, service: WalletConnectService): Promise<void> {
  await showSheet(router, () => <WcSessionsSheet service={service} />, {
    label: HomeMessages.connectedDapps,
    dragHandle: true,
  });
}

function WcSessionsSheet({ service }: { readonly service: WalletConnectService }) {
  const route = useRoute();
  const sessions = useListenable(service, ({ openWalletSessions }) => openWalletSessions);
  const isOver = sessions.length === 0;
  // The last ones stay in sight while the sheet closes.
  const [shown, setShown] = useState(sessions);
  // Setting state while rendering makes React render again at once, before the old list is shown.
  // The comparison ends that after one round, provided the service gives the same array while
  // nothing changes.
  if (!isOver && shown !== sessions) {
    setShown(sessions);
  }
  // Closing the route acts on something outside of this component, so it waits until the render is
  // done. A sheet that opens with no sessions closes at once as well.
  useEffect(() => {
    if (isOver) {
      route.close();
    }
  }, [isOver, route]);
  return (
    <div className={sheetStyles.list}>
      <h2 className={sheetStyles.title}>{HomeMessages.connectedDapps}</h2>
      <ul className={styles.sessions}>
        {shown.map(({ name, topic, url }) => (
          <li key={topic} className={styles.session}>
            <bdi className={styles.name}>{name}</bdi>
            <bdi className={styles.site}>{url}</bdi>
          </li>
        ))}
      </ul>
    </div>
  );
}
