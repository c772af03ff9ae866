import { afterEach, beforeEach, expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sentRecipientsDataSourceToken } from '#/core/database/sent_recipients_data_source';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { walletSwitchControllerToken } from '#/core/lifecycle/switch/wallet_switch_controller';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { getTransactionsToken } from '#/core/wallet_data/get_transactions';
import { GetTransactionsParams } from '#/core/wallet_data/get_transactions_params';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { sl } from '#/toolkit/locator';
import { fundAddress } from '../../../host/engines/zano/fund_address';
import { type LocalHost, startLocalHost } from '../../../host/testing/local_host';
import { initSendDependencies } from './injection_container';
import { type SendBloc, sendBlocToken } from './presentation/send_bloc';
import {
  SendAmountChanged,
  SendConfirmed,
  SendDestinationChanged,
  SendNoteChanged,
  SendNoteShareChanged,
  SendReviewRequested,
  SendStarted,
} from './presentation/send_event';

const { tdUsd, zano } = VerifiedAssets;
const patience = { timeout: 20_000 };

let host: LocalHost;
beforeEach(async () => {
  host = await startLocalHost();
  const link = await host.connect();
  await init(createFakeDevice({ engines: new HostEngines(link), files: new HostFileSystem(link) }));
  sl.registerOnce(initPageServices);
  sl.registerOnce(initSendDependencies);
});
afterEach(async () => {
  sl.get(walletSessionManagerToken).lock();
  await sl.get(walletSessionManagerToken).pendingCloses;
  await host.stop();
  sl.reset();
});

/** Opens it, and gives its id and address. */
async function createWallet(createdAt: number) {
  const identity = newWalletIdentity(CoinType.zano, sl.get(walletRegistryToken), { now: () => createdAt });
  await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin: '123456' }));
  const { wallet } = sl.get(walletSessionManagerToken);
  return { walletId: identity.walletId, address: (await wallet?.getAddress()) ?? '' };
}

async function openSend(walletId: string): Promise<SendBloc> {
  const { wallet } = sl.get(walletSessionManagerToken);
  await wallet?.startSync();
  await expect.poll(() => wallet?.currentSyncStatus, patience).toBeInstanceOf(SyncedSyncStatus);
  const send = sl.get(sendBlocToken, walletId);
  send.add(new SendStarted());
  await expect.poll(() => send.state.status, patience).toBe('form');
  return send;
}

test('one wallet pays another, which reads what was written for it', async () => {
  const payee = await createWallet(1);
  const payer = await createWallet(2);
  await fundAddress(host.dataFolder, payer.address, '1', 'ZANO');
  await fundAddress(host.dataFolder, payer.address, '20', 'tdUSD');
  const send = await openSend(payer.walletId);
  expect(send.state).toMatchObject({ asset: tdUsd, availableAtomic: 200_000n });

  send.add(new SendAmountChanged({ amount: '12.5' }));
  send.add(new SendDestinationChanged({ destination: payee.address }));
  send.add(new SendNoteChanged({ note: 'Rent for May' }));
  send.add(new SendNoteShareChanged({ isShared: true }));
  send.add(new SendReviewRequested());
  await expect.poll(() => send.state.status, patience).toBe('review');
  send.add(new SendConfirmed());
  send.add(new SendConfirmed());
  await expect.poll(() => send.state.status, patience).toBe('success');
  await expect.poll(() => send.state.confirmationProgress?.target, patience).toBe(10);
  const txId = send.state.primaryTxHash ?? '';
  expect(
    await sl.get(sentRecipientsDataSourceToken).recipientFor({ txId, walletId: payer.walletId }),
  ).toMatchObject({ address: payee.address });
  send.close();

  const { wallet } = sl.get(walletSessionManagerToken);
  const left = await wallet?.getBalances();
  expect(left?.get(tdUsd.id)?.total).toBe(75_000n);
  expect(left?.get(zano.id)?.total).toBe(990_000_000_000n);

  sl.get(walletSwitchControllerToken).start(payee.walletId);
  const received = async () => {
    const page = await sl.get(getTransactionsToken).call(new GetTransactionsParams({ offset: 0 }));
    return page.ok ? page.value.transfers : [];
  };
  await expect
    .poll(received, patience)
    .toMatchObject([{ txId, amount: 125_000n, assetId: tdUsd.id, incoming: true, comment: 'Rent for May' }]);
}, 60_000);
