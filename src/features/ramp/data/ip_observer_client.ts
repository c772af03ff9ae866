import { errorType } from '#/core/utils/error_type';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { type HttpClient, type HttpClientFactory, HttpFailure } from '#/platform/http/http_client';
import { token } from '#/toolkit/locator';

/** The observer's signed word for the address from which the device comes. The app passes it on as it is. */
export interface IpAttestation {
  readonly ip: string;
  readonly exp: number;
  readonly sig: string;
}

const limitMs = 3_000;

/** Asks the maker's observer, which sees the device over IPv6 only. */
export class IpObserverClient {
  readonly #http: HttpClient;
  readonly #observerUrl: () => string;

  /** `observerUrl` is asked anew each time. */
  constructor(clients: HttpClientFactory, observerUrl: () => string) {
    this.#http = clients({
      addressFamily: 6,
      connectTimeout: limitMs,
      sendTimeout: limitMs,
      receiveTimeout: limitMs,
      wholeTimeout: limitMs,
      headers: { Accept: 'application/json' },
    });
    this.#observerUrl = observerUrl;
  }

  /** Null when there is no observer, or none that answers in time: then it goes on without. */
  async attest(): Promise<IpAttestation | null> {
    const url = this.#observerUrl().trim();
    if (url === '') {
      return null;
    }
    try {
      const { body } = await this.#http.send({ url });
      const attestation = attestationIn(parseJsonOrNull(body));
      if (!attestation) {
        AppLogger.w('Ramp: the IP observer answered with something else');
      }
      return attestation;
    } catch (error) {
      const reason = error instanceof HttpFailure ? error.kind : errorType(error);
      // Without IPv6 there is nothing wrong.
      const log = reason === 'connectionError' ? AppLogger.d : AppLogger.w;
      log(`Ramp: IP observer unavailable (${reason})`);
      return null;
    }
  }
}

export const ipObserverClientToken = token<IpObserverClient>('IpObserverClient');

function attestationIn(json: unknown): IpAttestation | null {
  const { exp, ip, sig }: JsonObject = isJsonObject(json) ? json : {};
  return typeof ip === 'string' && typeof exp === 'number' && typeof sig === 'string'
    ? { ip, exp: Math.trunc(exp), sig }
    : null;
}
