/*
 * Checks which page views the observer records when a page is pushed and then closed. The
 * navigator and the crash service are shared objects, so the stack is set to a known start before
 * anything is recorded.
 */
import { expect, test, vi } from 'vitest';
import { navigator } from '@/core/router/navigator';
import { CrashReportService } from '@/core/services/monitoring/crash_report_service';
import { installBlankPages } from '../../tests/support/blank_pages';
import { pageAnalytics } from './page_analytics';

test('an error report names the page that is seen, also after going back', () => {
  installBlankPages();
  navigator.reset('/index');
  navigator.observers.push(pageAnalytics);
  // Spied on after the reset, so the list below begins with the push.
  const record = vi.spyOn(CrashReportService.instance, 'recordPageView');
  void navigator.push('/my/vip');
  navigator.top!.close();
  // Comparing the whole list fixes the order and rules out a third call.
  expect(record.mock.calls).toEqual([
    ['/my/vip', { previousRoute: '/index' }],
    ['/index', { previousRoute: '/my/vip' }],
  ]);
});
