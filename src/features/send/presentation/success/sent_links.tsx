import { explorer } from '#/core/address/block_explorer';
import type { CoinType } from '#/core/coins/coin_type';
import { openLink } from '#/core/sharing/open_link';
import { shareText } from '#/core/sharing/share_text';
import { AppLogger } from '#/core/utils/logger';
import { GlassButton } from '#/design_system/controls/glass_button';
import { GlobeIcon, ShareIcon } from '#/design_system/icons/icons';
import { SideBySide } from '#/design_system/layout/side_by_side';
import { SendMessages } from '#/l10n/send_messages';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';

interface SentLinksProps {
  readonly coin: CoinType;
  readonly hashes: readonly [string, ...string[]];
}

/** The payment as everybody can look it up. */
export function SentLinks({ coin, hashes }: SentLinksProps) {
  const say = useSnackBar();
  const site = explorer(coin);
  const open = () => {
    if (site.exists) {
      void openLink(site.txUri(hashes[0]), (error) =>
        AppLogger.w(`Could not open explorer (ignored): ${error}`),
      );
    } else {
      say(SendMessages.noExplorer(coin.displayName));
    }
  };
  const links = hashes.map((hash) => (site.exists ? site.txUri(hash) : hash)).join('\n');
  return (
    <SideBySide>
      <GlassButton
        label={SendMessages.explorer}
        semanticLabel={site.exists ? SendMessages.sendViewOnExplorer(site.host) : undefined}
        variant="secondary"
        icon={<GlobeIcon size={20} />}
        viewKey="send_success_explorer"
        onPressed={open}
      />
      <GlassButton
        label={SendMessages.share}
        variant="secondary"
        icon={<ShareIcon size={20} />}
        viewKey="send_success_share"
        onPressed={({ currentTarget }) =>
          void shareText(links, currentTarget, SendMessages.sendShareSubject(coin.displayName))
        }
      />
    </SideBySide>
  );
}
