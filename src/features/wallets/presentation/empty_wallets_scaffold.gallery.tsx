/*
 * Gallery page of the empty wallet list for one coin, with buttons that do nothing.
 */
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { EmptyWalletsScaffold } from './empty_wallets_scaffold';

export default function NoWallets({ coin }: GalleryPageProps) {
  return <EmptyWalletsScaffold coin={coin} onBack={() => {}} onRestore={() => {}} onCreate={() => {}} />;
}
