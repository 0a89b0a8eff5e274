/*
 * Stores a given list of videos in the local persistent cache for an hour.
 */
import type { JsonObject } from '@/domain/parse';
import { LocalPersistenceService } from './local_persistence_service';

/**
 * In seconds, as `expiry` expects.
 */
const hour = 3600;

/** Lists for times without a network. */
export const OfflineDataManager = {
  cacheVideoList: (key: string, videos: readonly JsonObject[]): Promise<void> =>
    LocalPersistenceService.instance.set(`video_list_${key}`, videos, { expiry: hour, tag: 'video' }),
};
