/*
 * Builds X.509 certificates for tests byte by byte in DER, with Node's crypto supplying keys,
 * random bytes and signatures. One key pair for each authority signs its own certificate and those
 * it issues, so a client that trusts the first accepts the others. Structures grow from the inside
 * out, because `element` needs the finished content to write its length.
 */
import { generateKeyPairSync, type KeyObject, randomBytes, sign } from 'node:crypto';
import { isIPv4 } from 'node:net';

export interface IssuedCertificate {
  /** PEM. */
  readonly key: string;
  readonly cert: string;
}

export interface CertificateAuthority {
  /** PEM. */
  readonly certificate: string;
  /** For names and IPv4 addresses. */
  issue(names: readonly string[], validTo?: Date): IssuedCertificate;
}

/** An authority of its own for each test: no key lies in the repository, and no tool is needed to make one. */
export function createCertificateAuthority(name = 'Test authority'): CertificateAuthority {
  const authority = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const authorityMark = extension('551d13', true, sequence(hex('0101ff')));
  return {
    certificate: certificate(name, name, authority.publicKey, authority.privateKey, nextYear(), [
      authorityMark,
    ]),
    issue(names, validTo = nextYear()) {
      const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
      const alternatives = names.map((each) =>
        isIPv4(each)
          ? element(0x87, Buffer.from(each.split('.').map(Number)))
          : element(0x82, Buffer.from(each)),
      );
      const subjectNames = extension('551d11', false, sequence(...alternatives));
      return {
        key: String(privateKey.export({ type: 'pkcs8', format: 'pem' })),
        cert: certificate(names[0] ?? '', name, publicKey, authority.privateKey, validTo, [subjectNames]),
      };
    },
  };
}

const year = 365 * 24 * 60 * 60 * 1000;
const nextYear = () => new Date(Date.now() + year);
/**
 * Stands both inside the signed content and beside the signature, where the two must agree. It is
 * computed at load, which works because the helpers below are hoisted function declarations.
 */
const ecdsaWithSha256 = sequence(objectId('2a8648ce3d040302'));

function certificate(
  subject: string,
  issuer: string,
  publicKey: KeyObject,
  signer: KeyObject,
  validTo: Date,
  extensions: Buffer[],
): string {
  // The format fixes the order of these fields. The leading 1 keeps the random serial number
  // positive. Validity starts two years before `validTo`: by default a year ago, and a past
  // `validTo` gives an expired certificate.
  const content = sequence(
    element(0xa0, integer(Buffer.from([2]))),
    integer(Buffer.concat([Buffer.from([1]), randomBytes(8)])),
    ecdsaWithSha256,
    commonName(issuer),
    sequence(time(new Date(validTo.getTime() - 2 * year)), time(validTo)),
    commonName(subject),
    publicKey.export({ type: 'spki', format: 'der' }),
    element(0xa3, sequence(...extensions)),
  );
  const signature = element(0x03, Buffer.concat([Buffer.from([0]), sign('sha256', content, signer)]));
  const lines = sequence(content, ecdsaWithSha256, signature)
    .toString('base64')
    .match(/.{1,64}/g);
  return ['-----BEGIN CERTIFICATE-----', ...(lines ?? []), '-----END CERTIFICATE-----', ''].join('\n');
}

function element(tag: number, ...content: Buffer[]): Buffer {
  const body = Buffer.concat(content);
  // 100 bytes take the length 64, 200 take 81 c8 and 300 take 82 01 2c. Content must stay below
  // 65,536 bytes, as no longer form is written.
  const { length: size } = body;
  // Browsers take only the shortest form.
  const length = size < 0x80 ? [size] : size < 0x100 ? [0x81, size] : [0x82, size >> 8, size & 0xff];
  return Buffer.concat([Buffer.from([tag, ...length]), body]);
}

function sequence(...content: Buffer[]): Buffer {
  return element(0x30, ...content);
}

function integer(bytes: Buffer): Buffer {
  return element(0x02, bytes);
}

function objectId(id: string): Buffer {
  return element(0x06, hex(id));
}

function commonName(text: string): Buffer {
  return sequence(element(0x31, sequence(objectId('550403'), element(0x0c, Buffer.from(text)))));
}

/**
 * 2025-03-04T05:06:07.000Z becomes 250304050607Z. With two digits for the year, readers take 50
 * and above for the 1900s, so dates must lie before 2050.
 */
function time(date: Date): Buffer {
  return element(0x17, Buffer.from(`${date.toISOString().replace(/[-:T]/g, '').slice(2, 14)}Z`));
}

/**
 * DER leaves out a value that equals its default, so the flag is written only when it is true.
 */
function extension(id: string, critical: boolean, value: Buffer): Buffer {
  return sequence(objectId(id), ...(critical ? [hex('0101ff')] : []), element(0x04, value));
}

function hex(digits: string): Buffer {
  return Buffer.from(digits, 'hex');
}
