import { FormatUtils } from '@/core/utils/format_utils';
import { appLog } from '@/core/utils/log_service';
import { host } from '@/platform/host';
import { ErrorHandlerService } from '../errors/error_handler_service';
import { NetClient } from './http_client';
import { timeoutPolicies } from './timeout_profile';
import type { ProgressListener } from './upload_progress_throttler';

const longestName = 80;

/** Names come from web pages and addresses: what is left is one plain name of a file. */
function plainName(wanted: string): string {
  const name = wanted
    .split(/[?#]/)[0]!
    .replace(/^.*[/\\]/, '')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what must go
    .replace(/[\u0000-\u001f\u007f]/g, '')
    .slice(-longestName);
  return /^\.*$/.test(name) ? 'download' : name;
}

/**
 * Fetches a file into the temporary directory and gives its path, or an empty text when that failed.
 * Each address has a directory of its own, so that equal names never stand for each other's files.
 */
export async function downloacFile(url: string, onProgress?: ProgressListener, fileName = ''): Promise<string> {
  const target = `/temporary/${FormatUtils.generateMD5(url)}/${plainName(fileName || url)}`;
  try {
    if (await host.files.stat(target)) return target;
    const client = new NetClient({ timeouts: timeoutPolicies.download.timeouts });
    await client.request({ url, redirects: false, answer: { file: target } }, { onReceived: onProgress });
    return target;
  } catch (error) {
    appLog(`文件下载失败：${ErrorHandlerService.instance.handleException(error).userMessage}`);
    return '';
  }
}
