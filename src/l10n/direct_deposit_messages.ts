export const DirectDepositMessages = {
  ddCoinAddressLabel: (coin: string) => `${coin} address`,

  title: 'Direct Deposit',
  autoSwap: 'Auto-swap',
  description: 'Deposits in BTC, ETH, USDT, USDC & BCH auto-swap to tdUSD and land in your wallet.',
  checking: 'Checking Direct Deposit…',
  settingUp: 'Setting up your deposit addresses…',
  offline:
    'Auto-convert is temporarily offline. Your addresses still work. Anything you receive is safe and will convert to tdUSD when service resumes.',
  enable: 'Enable Direct Deposit',

  youSend: 'You send',
  converts: 'converts',
  youReceive: 'You receive',
  copy: 'Copy',
  copied: 'Copied',
  share: 'Share',
  confirmations: 'It can take up to 10 network confirmations before a deposit is assigned to your address.',

  turnOff: 'Turn off Direct Deposit',
  turnOffQuestion: 'Turn off Direct Deposit? Your addresses will be hidden (they keep working on DOZOV).',
  keepOn: 'Keep on',
  turnOffShort: 'Turn off',
} as const;
