/*
 * Calls a video hot above 10,000 plays; exactly 10,000 is not enough.
 */
import type { VideoModel } from '@/domain/models/video';

export const isHot = ({ played }: VideoModel): boolean => played > 10_000;
