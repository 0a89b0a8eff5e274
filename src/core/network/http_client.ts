/*
 * Carries requests to the platform and keeps one shared client for the selected server. A client
 * fills in its address, headers and time limits, then hands the request through its interceptors
 * to the transport, which turns a status outside 200 to 299 into a failure that travels back the
 * same way. The shared client takes its address when it is built, so a change of server replaces
 * it; read the exported binding at each use instead of keeping a copy.
 */
import { ServerConfig } from '@/core/globals/server_config';
import { appLog } from '@/core/utils/log_service';
import { PlatformFailure } from '@/platform/contract/failure';
import type { HttpOptions, HttpReply, HttpRequest, HttpTimeouts } from '@/platform/contract/http';
import type { MissionName } from '@/platform/contract/missions';
import { host } from '@/platform/host';
import { errorInterceptor } from './error_interceptor';
import { type Interceptor, type NetRequest, RequestFailure, type Send } from './http_types';
import { timeoutPolicies } from './timeout_profile';

interface ClientOptions {
  baseUrl?: string;
  headers?: Record<string, string>;
  timeouts: HttpTimeouts;
  interceptors?: Interceptor[];
}

async function runMission(mission: MissionName, request: HttpRequest): Promise<HttpReply> {
  const { state, reply } = await host.missions.run({ ...mission, request });
  return reply ?? Promise.reject(new PlatformFailure('connection', `The request is ${state}`));
}

/**
 * The three named fields stay out of the request that the platform gets. A mission runs without
 * the options, so a caller's abort signal does not reach it.
 */
const transport: Send = async ({ maxRetries, cache, mission, ...request }, options = {}) => {
  const reply = await (mission ? runMission(mission, request) : host.http.request(request, options));
  if (reply.status < 200 || reply.status > 299)
    throw new RequestFailure('bad_response', `Status ${reply.status}`, reply);
  return reply;
};

/** Answers from earlier replies where a request says so. None does yet, so its code stays where it is until then. */
const keptReplies: Interceptor = async (request, next, options) => {
  if (!request.cache) return next(request, options);
  const { HttpCacheManager } = await import('@/core/reserved/http_cache_manager');
  return HttpCacheManager.instance.interceptor(request, next, options);
};

/** Sends requests to one server with settings that they share. */
export class NetClient {
  private readonly send: Send;

  constructor(readonly options: ClientOptions) {
    // Built from the end, so the first interceptor is the outermost: the shared client runs
    // keptReplies, errorInterceptor, transport, and a retry goes straight to the transport.
    this.send = (options.interceptors ?? []).reduceRight<Send>(
      (next, interceptor) => (request, requestOptions) => interceptor(request, next, requestOptions),
      transport,
    );
  }

  /** Fails for every status outside 200 to 299. */
  request(request: NetRequest, options?: HttpOptions): Promise<HttpReply> {
    // What the request sets wins, even an explicit undefined: http_post passes total as undefined
    // and so drops the shared total limit.
    const { baseUrl = '', headers, timeouts } = this.options;
    return this.send(
      {
        ...request,
        url: /^https?:\/\//.test(request.url) ? request.url : baseUrl + request.url,
        headers: { ...headers, ...request.headers },
        timeouts: { ...timeouts, ...request.timeouts },
      },
      options,
    );
  }
}

const createSharedClient = () =>
  new NetClient({
    baseUrl: ServerConfig.baseUrl,
    timeouts: timeoutPolicies.core.timeouts,
    interceptors: [
      keptReplies,
      errorInterceptor({ onTokenExpired: () => appLog('[Network] Token 已过期，需要重新登录') }),
    ],
  });

/** The client of the selected server. */
export let httpClientGlobal = createSharedClient();

/** Points the shared client at the current server; running requests end on the old one. */
export function initHttpClient(): void {
  httpClientGlobal = createSharedClient();
}

export function ensureHttpClientBaseUrl(): void {
  // While no server is selected the old client stays.
  if (ServerConfig.baseUrl !== '' && ServerConfig.baseUrl !== httpClientGlobal.options.baseUrl) initHttpClient();
}
