/*
 * Sorts failures into the kinds of `AppError` and hands each result to the listeners. Answers of
 * the service come in through `handleApiError` and are judged by their code; thrown values come in
 * through `handleException` and are judged by their class, name or transport kind. Both ways end
 * in `report`, which returns the error it was given, so a caller can throw or show it.
 */
import { noAnswer } from '@/domain/api_answer';
import { anyText, int, type JsonObject } from '@/domain/parse';
import { PlatformFailure } from '@/platform/contract/failure';
import { LogService } from '../utils/log_service';
import { AppError, type AppErrorType } from './app_error';

type AppErrorListener = (error: AppError) => void;

/** The request behind a failure. */
interface FailedRequest {
  url: string;
  method: string;
}

/** Turns every failure into one `AppError` and tells its listeners about it. */
export class ErrorHandlerService {
  static readonly instance = new ErrorHandlerService();

  private readonly listeners: AppErrorListener[] = [];

  /**
   * A listener added twice is called twice, and the order of adding is the order of calls.
   */
  addListener(listener: AppErrorListener): void {
    this.listeners.push(listener);
  }

  isSuccess(answer: JsonObject): boolean {
    return answer.code === 1 || answer.code === 0 || answer.code === 200;
  }

  /** Classifies an answer that is no success; `context` is the request's path. */
  handleApiError(answer: JsonObject, context: string): AppError {
    const code = int.or(undefined)(answer.code, answer);
    // The service's own text is kept as the message for developers; the person reads the text
    // chosen by code or kind.
    const message = answer.error == null ? undefined : anyText(answer.error);
    const [type, canRetry] = classifyCode(code);
    return this.report(new AppError(message, type, { code, canRetry, extra: { context } }));
  }

  handleError(error: unknown): AppError {
    return this.handleException(error);
  }

  /** Classifies anything thrown. */
  handleException(error: unknown, request?: FailedRequest): AppError {
    // An `AppError` keeps its classification and `request` is not used for it, but the listeners
    // are told each time it passes here.
    return this.report(error instanceof AppError ? error : classify(error, request));
  }

  private report(error: AppError): AppError {
    for (const listener of this.listeners) {
      // Caught for each listener, so one that throws neither stops the next nor hides the error
      // from the caller.
      try {
        listener(error);
      } catch (failure) {
        LogService.instance.debug(`[ErrorHandler] 监听器执行错误: ${failure}`);
      }
    }
    return error;
  }
}

/**
 * The order matters: a missing code has to leave before the comparison with 900, and 100 and 101
 * would otherwise count as 'business'. So 102 gives 'business' without a retry and 901 gives
 * 'server' with one.
 */
function classifyCode(code: number | undefined): [AppErrorType, boolean] {
  if (code === undefined || code === noAnswer) return ['network', true];
  if (code === 100 || code === 101) return ['auth', false];
  return code < 900 ? ['business', false] : ['server', true];
}

function classify(error: unknown, request?: FailedRequest): AppError {
  if (error instanceof PlatformFailure) {
    // The status goes into `extra` and not into `code`, which keeps it out of the lookup of the
    // service's texts.
    const extra = { ...request, statusCode: error.status };
    return new AppError(error.message, ...classifyTransport(error, { originalException: error, extra }));
  }
  const message = error instanceof Error ? error.message : anyText(error);
  const details = { originalException: error };
  // Timeouts and aborts arrive as `DOMException`, told apart by name alone. A thrown value that is
  // no `Error` gives '' and ends as 'unknown'.
  switch (error instanceof Error ? error.name : '') {
    case 'TimeoutError':
      return new AppError(message, 'timeout', { ...details, canRetry: true });
    case 'AbortError':
      return new AppError(message, 'cancel', details);
    case 'SyntaxError':
    case 'TypeError':
    case 'RecordError':
      return new AppError(message, 'parse', details);
    default:
      return new AppError(message, 'unknown', details);
  }
}

/**
 * The last two parameters of the `AppError` constructor, so the result can be spread after the
 * message.
 */
type Classified = [AppErrorType, ConstructorParameters<typeof AppError>[2]];

function classifyTransport(failure: PlatformFailure, details: Classified[1]): Classified {
  const { kind, status } = failure;
  switch (kind) {
    case 'connect_timeout':
    case 'send_timeout':
    case 'receive_timeout':
      return ['timeout', { ...details, canRetry: true }];
    case 'bad_certificate':
      return ['network', { ...details, userMessage: '证书验证失败' }];
    case 'bad_response':
      if (status === undefined) return ['server', details];
      if (status === 401 || status === 403) return ['auth', details];
      // 404 gives 'business' without a retry, 502 gives 'server' with one.
      return status < 500 ? ['business', details] : ['server', { ...details, canRetry: true }];
    case 'cancelled':
      return ['cancel', details];
    case 'connection':
    case 'link':
      return ['network', { ...details, canRetry: true }];
    default:
      return ['unknown', details];
  }
}
