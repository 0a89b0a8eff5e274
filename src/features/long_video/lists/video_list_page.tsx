import type { LongVideoCategory } from '@/domain/models/video';

export const VideoListPage = (_: { category: LongVideoCategory }) => null;
