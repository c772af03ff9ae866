/** MoonPay's place on practice. No name below ".test" belongs to anybody. */
export const providerDomain = 'moonpay.test';
