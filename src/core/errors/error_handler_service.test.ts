/*
 * Checks how answers and thrown values become an `AppError`, and how listeners hear of it. Two
 * tables pair an input with the kind, the retry flag and the text for the person, so a changed
 * rule or text shows up as a single failing row. The remaining tests cover the success codes and a
 * listener that throws.
 */
import { expect, it, vi } from 'vitest';
import { Tag } from '@/domain/models/tag';
import { PlatformFailure } from '@/platform/contract/failure';
import { AppError } from './app_error';
import { ErrorHandlerService } from './error_handler_service';

const service = new ErrorHandlerService();

/**
 * Returns what the work throws, so the table holds genuine errors of the parser and the model
 * instead of imitations; undefined when nothing is thrown.
 */
function thrownBy(work: () => unknown): unknown {
  try {
    work();
  } catch (error) {
    return error;
  }
}

// Codes -6 and 950 have no text of their own and show the fallback to the kind, while 901 shows a
// code's text winning over it.
it.each([
  [{ code: 102, error: 'x' }, 'business', false, '账号或密码错误'],
  [{ code: 100 }, 'auth', false, '请先登录'],
  [{ code: -6 }, 'business', false, '操作失败，请稍后重试'],
  [{ code: 901 }, 'server', true, '服务器维护中'],
  [{ code: 950 }, 'server', true, '服务器繁忙，请稍后重试'],
  [{}, 'network', true, '网络连接失败，请检查网络设置'],
  [{ code: -66 }, 'network', true, '网络请求失败，请检查网络连接'],
])('the answer %j is a failure of the kind %s', (answer, type, canRetry, userMessage) => {
  const error = service.handleApiError(answer, '/user/login');
  expect(error).toMatchObject({ type, canRetry, userMessage, extra: { context: '/user/login' } });
});

// A transport status is not a service code: 404 gets the general text of 'business', not the
// '支付失败' that the service's code 404 stands for.
it.each([
  [new PlatformFailure('receive_timeout', 'm'), 'timeout', true, '请求超时，请检查网络连接'],
  [new PlatformFailure('bad_certificate', 'm'), 'network', false, '证书验证失败'],
  [new PlatformFailure('bad_response', 'm', 403), 'auth', false, '登录已过期，请重新登录'],
  [new PlatformFailure('bad_response', 'm', 404), 'business', false, '操作失败，请稍后重试'],
  [new PlatformFailure('bad_response', 'm', 502), 'server', true, '服务器繁忙，请稍后重试'],
  [new PlatformFailure('cancelled', 'm'), 'cancel', false, '请求已取消'],
  [new PlatformFailure('connection', 'm'), 'network', true, '网络连接失败，请检查网络设置'],
  [thrownBy(() => JSON.parse('{')), 'parse', false, '数据解析失败'],
  [thrownBy(() => Tag.fromJson({ tag: 5 })), 'parse', false, '数据解析失败'],
  ['odd', 'unknown', false, '发生未知错误'],
])('%s is a failure of the kind %s', (thrown, type, canRetry, userMessage) => {
  const error = service.handleException(thrown, { url: '/x', method: 'POST' });
  expect(error).toMatchObject({ type, canRetry, userMessage, originalException: thrown });
});

it('knows a success by its code', () => {
  // The string '1' is no success, as the comparison is strict.
  const codes = [1, 0, 200, '1', undefined, -66];
  expect(codes.map((code) => service.isSuccess({ code }))).toEqual([true, true, true, false, false, false]);
});

it('tells every listener, also when one of them throws', () => {
  const service = new ErrorHandlerService();
  const listener = vi.fn();
  // Added first, so the throw comes before the listener that must still be told.
  service.addListener(() => {
    throw new Error('broken');
  });
  service.addListener(listener);
  const error = new AppError('m', 'server', { code: 901 });
  expect(service.handleError(error)).toBe(error);
  expect(listener).toHaveBeenCalledWith(error);
  expect(String(error)).toBe('AppError(type: AppErrorType.server, code: 901, message: 服务器维护中)');
});
