/*
 * Turns the proxy's raw JSON into domain objects and every error of a call into a `Failure`, so
 * that callers get a `Result`. Each public method runs its work inside `attempt`, with a mapper
 * from `rampFailureOf` that sorts errors by class. Opening a session asks the observer first, then
 * the proxy, and checks both addresses before a session exists. An order is checked against the id
 * and flow that were asked for.
 */
import { Env } from '#/config/env';
import { NetworkException } from '#/core/error/exceptions';
import { type Failure, NetworkFailure, ServerFailure, UnexpectedFailure } from '#/core/error/failures';
import { attempt, ok, type Result } from '#/core/error/result';
import { FormatException } from '#/toolkit/format_exception';
import { RampConfig } from '../domain/ramp_config';
import { RampRequestFailure, RampUnavailableFailure } from '../domain/ramp_failures';
import type { RampFlow } from '../domain/ramp_flow';
import { RampOrder } from '../domain/ramp_order';
import type { RampRepository, RampSessionRequest } from '../domain/ramp_repository';
import { RampReturn } from '../domain/ramp_return';
import { RampSession } from '../domain/ramp_session';
import type { IpObserverClient } from './ip_observer_client';
import type { RampProxyClient } from './ramp_proxy_client';
import { RampServerException } from './ramp_server_exception';

interface RampSources {
  /**
   * `Pick` keeps just the public methods, so a plain object with these will do; the class type
   * itself, with its `#` fields, would take only real instances.
   */
  readonly proxy: Pick<RampProxyClient, 'fetchConfig' | 'createUrl' | 'fetchOrder'>;
  readonly observer: Pick<IpObserverClient, 'attest'>;
}

/** Believes the proxy no page and no order that isn't the one asked for. */
export class RampRepositoryImpl implements RampRepository {
  readonly #sources: RampSources;

  constructor(sources: RampSources) {
    this.#sources = sources;
  }

  config(fiat: string): Promise<Result<RampConfig>> {
    return attempt(
      async () => RampConfig.fromJson(await this.#sources.proxy.fetchConfig(fiat)),
      rampFailureOf('Unreadable ramp answer', 'Ramp request failed'),
    );
  }

  openSession(request: RampSessionRequest): Promise<Result<RampSession>> {
    return attempt(
      () => this.#openSession(request),
      rampFailureOf('Unreadable ramp answer', 'Ramp request failed'),
    );
  }

  async order(orderId: string, flow: RampFlow): Promise<Result<RampOrder | null>> {
    const result = await attempt(
      () => this.#order(orderId, flow),
      rampFailureOf('Unreadable ramp order', 'Ramp order lookup failed'),
    );
    // A 404 for an order means that there is none yet, so it becomes a success with null. In
    // `config` and `openSession` the same status stays a failure.
    return !result.ok && result.failure instanceof RampUnavailableFailure ? ok(null) : result;
  }

  async #openSession(request: RampSessionRequest): Promise<RampSession> {
    const { observer, proxy } = this.#sources;
    const { amount, currencyCode, externalTransactionId, fiat, flow, walletAddress } = request;
    // Null becomes undefined because JSON leaves out an undefined field but would write null.
    const ipAttestation = (await observer.attest()) ?? undefined;
    const order = { flow, currencyCode, walletAddress, fiat, amount, externalTransactionId, ipAttestation };
    const answer = await proxy.createUrl(order);
    const url = addressFrom(answer.url);
    // `host` includes a port other than the default, so "buy.moonpay.example:8443" doesn't match
    // an entry without one.
    if (!url || !Env.moonPayPageHosts.includes(url.host)) {
      throw new FormatException('The proxy sent a non-MoonPay URL');
    }
    const returnUrl = addressFrom(answer.returnUrl);
    // A page that is its own way back would say what the proxy has written, and nobody of MoonPay's.
    if (!returnUrl || RampReturn.isReturn(url, returnUrl)) {
      throw new FormatException('The proxy sent no return URL');
    }
    return new RampSession({ ...request, url: url.href, returnUrl: returnUrl.href });
  }

  async #order(orderId: string, flow: RampFlow): Promise<RampOrder> {
    const order = RampOrder.fromJson(await this.#sources.proxy.fetchOrder(orderId, flow));
    // Both must match: the right id with flow "sell" is refused when "buy" was asked for.
    if (order.externalTransactionId !== orderId || order.flow !== flow) {
      throw new FormatException('The proxy sent another order');
    }
    return order;
  }
}

/** Null for anything but a place on the web that nobody on the way can read. */
function addressFrom(value: unknown): URL | null {
  // `canParse` comes first because `new URL` throws on text that is no address.
  const url = typeof value === 'string' && URL.canParse(value) ? new URL(value) : null;
  return url?.protocol === 'https:' ? url : null;
}

function rampFailureOf(unreadable: string, unexpected: string): (error: unknown) => Failure {
  return (error) => {
    // The order counts: refusals are sorted by status, network errors keep their message, and a
    // `FormatException` is an answer that could not be used. The rest is unexpected.
    if (error instanceof RampServerException) {
      return refusalOf(error);
    }
    if (error instanceof NetworkException) {
      return new NetworkFailure(error.message);
    }
    return error instanceof FormatException
      ? new ServerFailure(`${unreadable}: ${error.message}`)
      : new UnexpectedFailure(`${unexpected}: ${error}`);
  };
}

function refusalOf({ code, message, statusCode }: RampServerException): Failure {
  switch (statusCode) {
    case 404:
      return new RampUnavailableFailure(message);
    case 400:
      return new RampRequestFailure(message, code ?? 'invalid_request');
    // Takes in 502 as well as a 200 whose body was no object, and a status of null.
    default:
      return new ServerFailure(message, statusCode);
  }
}
