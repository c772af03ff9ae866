import { AppAlert } from '#/design_system/alerts/app_alert';
import { showAppAlert } from '#/design_system/alerts/show_app_alert';
import { DappMessages } from '#/l10n/dapp_messages';
import type { Router } from '#/toolkit/navigation/router';

interface DappNotice {
  readonly title: string;
  readonly message: string;
  /** "companion" gives the keys "companion_notice" and "companion_notice_ok". */
  readonly keyPrefix: string;
}

/** Tells above a page what became of something that the person had said yes to there. */
export function showDappNotice(router: Router, { title, message, keyPrefix }: DappNotice): void {
  const viewKey = `${keyPrefix}_notice`;
  const action = { label: DappMessages.ok, style: 'preferred', viewKey: `${viewKey}_ok` } as const;
  void showAppAlert(
    router,
    (route) => (
      <AppAlert
        title={title}
        message={message}
        viewKey={viewKey}
        actions={[{ ...action, onPressed: () => route.close() }]}
      />
    ),
    // Whoever taps on the page meanwhile hasn't read it.
    { label: title, barrierDismissible: false },
  );
}
