import type { ProgressListener } from '@/core/network/upload_progress_throttler';
import type { ApiAnswer } from '@/domain/api_answer';
import { host } from '@/platform/host';
import { NetHelper } from '../network/net_helper';

/** Sends a video to the service. Videos of every size still travel whole, in one request. */
export const ChunkedUploadService = {
  async upload(path: string, onProgress: ProgressListener): Promise<ApiAnswer<{ md5: string }>> {
    const file = await host.files.stat(path).catch(() => null);
    return file ? NetHelper.uploadFileHttp(path, file.size, onProgress) : { code: -66, error: '文件不存在' };
  },
};
