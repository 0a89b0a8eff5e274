import { decodeObject } from '@/domain/parse';
import { PlatformFailure } from '@/platform/contract/failure';
import { ErrorHandlerService } from '../errors/error_handler_service';
import { type Interceptor, RequestFailure } from './http_types';

const defaultRetries = 2;
const retryDelay = 1000;

/**
 * Sends a failed request once more where that can help and is allowed, and passes on what still fails with the
 * message that people should read. It stands last, so that what is sent again meets no other interceptor.
 */
export function errorInterceptor({ onTokenExpired }: { onTokenExpired: () => void }): Interceptor {
  return async (request, next, options) => {
    try {
      return await next(request, options);
    } catch (error) {
      const failure = PlatformFailure.of(error);
      const reply = failure instanceof RequestFailure ? failure.reply : undefined;
      if (showsExpiredLogin(reply)) onTokenExpired();
      if ((request.maxRetries ?? defaultRetries) > 0 && isRetriable(failure)) {
        await new Promise((resolve) => setTimeout(resolve, retryDelay));
        try {
          return await next(request, options);
        } catch {
          // The caller hears of the first failure.
        }
      }
      const classified = ErrorHandlerService.instance.handleException(failure, {
        url: request.url,
        method: request.method ?? 'GET',
      });
      throw new RequestFailure(failure.kind, classified.userMessage, reply, classified);
    }
  };
}

function showsExpiredLogin(reply: { status: number; text?: string } | undefined): boolean {
  if (!reply) return false;
  const code = decodeObject(reply.text)?.code;
  return reply.status === 401 || code === 100 || code === 101;
}

function isRetriable({ kind, status = 0 }: PlatformFailure): boolean {
  switch (kind) {
    case 'connect_timeout':
    case 'send_timeout':
    case 'receive_timeout':
    case 'connection':
      return true;
    case 'bad_response':
      return status >= 500;
    default:
      return false;
  }
}
