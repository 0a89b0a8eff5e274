import type { ApiAnswer } from '@/domain/api_answer';
import type { ProgressListener } from '../../network/upload_progress_throttler';

/** Sends videos to the service. */
export const ChunkedUploadService = {
  // No start needs it.
  upload: async (path: string, onProgress: ProgressListener): Promise<ApiAnswer<{ md5: string }>> =>
    (await import('./chunked_upload')).uploadInChunks(path, onProgress),
};
