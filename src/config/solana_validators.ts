/** Whom people can stake with, in the order of the list. `vote` is the address of the validator's vote account. */
export const solanaValidators: readonly { readonly name: string; readonly vote: string }[] = [
  { name: 'Staker Space', vote: '49DJjUX3cwFvaZD5rCAwubiz7qdRWDez9xmB381XdHru' },
  { name: 'Polkachu', vote: 'voEskim7SFWrPx1tV2PVisqyrJejxmDEARX11mtZ5vo' },
  { name: 'Spectrum Staking', vote: '6JfBwvcz5QUKQJ37BMKTLrf968DDJBtwoZLw19aHwFtQ' },
  { name: 'nordstar', vote: 'NoRDTy8jpkpjPR7yxahVdoEUPngbojPhFU5jb8TtY4m' },
  { name: 'Orca', vote: '3VZHxnkK1A3HYeWYaqgMebHnc2acgLzRiXYwTNm3ooYM' },
  { name: 'StakeCraft', vote: 'BDn3HiXMTym7ZQofWFxDb7ZGQX6GomQzJYKfytTAqd5g' },
];
