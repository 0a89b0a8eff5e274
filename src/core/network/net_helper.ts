import type * as downloads from './download';
import { httpPost } from './http_post';
import type * as uploads from './uploads';

type Uploads = typeof uploads;

/** Everything that the client asks of its service. Every operation gives an answer; none throws. */
export const NetHelper = {
  httpPost,
  // No start needs what moves files.
  httpPostFormData: async (...args: Parameters<Uploads['httpPostFormData']>) =>
    (await import('./uploads')).httpPostFormData(...args),
  httpPostRawBytes: async (...args: Parameters<Uploads['httpPostRawBytes']>) =>
    (await import('./uploads')).httpPostRawBytes(...args),
  uploadFileHttp: async (...args: Parameters<Uploads['uploadFileHttp']>) =>
    (await import('./uploads')).uploadFileHttp(...args),
  downloacFile: async (...args: Parameters<(typeof downloads)['downloacFile']>) =>
    (await import('./download')).downloacFile(...args),
};
