import { plural } from './plural';

export const PrivatePayMessages = {
  privatePayArrivesIn: (eta: string) => `In ${eta}`,
  privatePayAvailable: (amount: string) => `${amount} tdUSD available`,
  privatePayEtaHours: (hours: number) =>
    plural(hours, { one: 'about an hour', other: `about ${hours} hours` }),
  privatePayEtaMinutes: (minutes: number) => `about ${minutes} min`,
  privatePayMaximum: (amount: string) => `The largest payment costs about ${amount} tdUSD.`,
  privatePayMinimum: (amount: string) => `The smallest payment costs about ${amount} tdUSD.`,
  privatePayNeedTdusd: (needed: string, available: string) =>
    `This needs ${needed} tdUSD. You have ${available}.`,
  privatePayNetworkStandard: (network: string, standard: string) => `${network} (${standard})`,
  privatePayNote: (amount: string, network: string) => `Private Pay: ${amount} on ${network}`,
  privatePayOnlyAvailable: (amount: string) => `Only ${amount} tdUSD available`,
  privatePayRefusalAddressTitle: (network: string) => `That isn't a valid ${network} address`,
  privatePayRefusalTokenTitle: (token: string) => `${token} can't be paid`,
  privatePayRefusalWrongNetwork: (network: string) => `This checkout wants a payment on ${network}`,
  privatePayRefusalWrongNetworkBodyToken: (token: string) =>
    `Switch it to ${token} on Ethereum, then scan the new code.`,
  privatePayRefusalWrongNetworkToken: (token: string, network: string) =>
    `This checkout wants ${token} on ${network}`,
  privatePayStageConverted: (token: string) => `Converted to ${token}`,
  privatePayStageDelivered: (network: string) => `Delivered on ${network}`,
} as const;
