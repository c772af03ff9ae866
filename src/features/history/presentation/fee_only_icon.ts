/*
 * Maps the purpose of a transfer to the icon that stands for it, with an upward arrow where there
 * is none.
 */
import type { TransferPurpose } from '#/core/wallet/wallet_transfer';
import type { Icon } from '#/design_system/icons/create_icon';
import {
  ArrowUpFromLineIcon,
  ArrowUpIcon,
  BlockedIcon,
  CodeIcon,
  HourglassIcon,
  SavingsIcon,
  ShieldIcon,
  SwapVerticalIcon,
  TaskDoneIcon,
} from '#/design_system/icons/icons';

/**
 * As a Record over TransferPurpose it has to name every purpose: a new one without an icon fails
 * to compile.
 */
const icons: Readonly<Record<TransferPurpose, Icon>> = {
  shield: ShieldIcon,
  poolMigration: ArrowUpFromLineIcon,
  selfTransfer: SwapVerticalIcon,
  approval: TaskDoneIcon,
  contractCall: CodeIcon,
  stake: SavingsIcon,
  unstake: HourglassIcon,
  stakeWithdrawal: ArrowUpIcon,
  failed: BlockedIcon,
};

/** Also for payments: one without a purpose goes up. */
export function feeOnlyIcon(purpose: TransferPurpose | null): Icon {
  return purpose ? icons[purpose] : ArrowUpIcon;
}
