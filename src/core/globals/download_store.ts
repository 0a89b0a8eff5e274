import type { JsonObject } from '@/domain/parse';

/** The downloads of this device, in the order in which they are worked on. */
export const DownloadStore = { videoDownloadTaskList: [] as readonly JsonObject[] };
