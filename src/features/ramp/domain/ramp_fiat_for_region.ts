const usual = 'usd';

const regions: Readonly<Record<string, string>> = {
  eur: 'AT BE CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK AD MC ME SM VA XK',
  gbp: 'GB IM JE GG',
  chf: 'CH LI',
  dkk: 'DK FO GL',
  aud: 'AU',
  brl: 'BR',
  cad: 'CA',
  cop: 'CO',
  czk: 'CZ',
  dop: 'DO',
  egp: 'EG',
  hkd: 'HK',
  idr: 'ID',
  ils: 'IL',
  jod: 'JO',
  kes: 'KE',
  kwd: 'KW',
  lkr: 'LK',
  mxn: 'MX',
  ngn: 'NG',
  nok: 'NO',
  nzd: 'NZ',
  omr: 'OM',
  pen: 'PE',
  pln: 'PL',
  ron: 'RO',
  sek: 'SE',
  thb: 'TH',
  try: 'TR',
  twd: 'TW',
  vnd: 'VN',
  zar: 'ZA',
};

const currencies: ReadonlyMap<string, string> = new Map(
  Object.entries(regions).flatMap(([fiat, codes]) => codes.split(' ').map((code) => [code, fiat] as const)),
);

/** The money that people pay with there, as far as MoonPay takes it. */
export function rampFiatForRegion(region: string | null): string {
  return currencies.get(region?.toUpperCase() ?? '') ?? usual;
}

/** A language without a region says nothing about money: it isn't guessed. Old codes of regions count as the new ones. */
export function rampFiatForLocale(locale: string): string {
  return rampFiatForRegion(new Intl.Locale(locale).region ?? null);
}
