import type { ProgressListener } from '@/core/network/upload_progress_throttler';
import type { ApiAnswer } from '@/domain/api_answer';

/** Sends videos to the service. */
export const ChunkedUploadService = {
  // No start needs it.
  upload: async (path: string, onProgress: ProgressListener): Promise<ApiAnswer<{ md5: string }>> =>
    (await import('./uploads/chunked_upload')).uploadInChunks(path, onProgress),
};
