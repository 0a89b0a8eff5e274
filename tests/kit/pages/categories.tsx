/*
 * Shows the video list of the long-video home for two made-up categories, one without tags and one
 * with three. The list is mounted only when local data and then the user's information have
 * loaded, so its first request comes after both.
 */
import { useEffect, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { UserAPI } from '@/core/services/api/api_user';
import { StorageService } from '@/core/services/storage_service';
import type { LongVideoCategory } from '@/domain/models/video';
import { VideoListPage } from '@/features/long_video/lists/video_list_page';
import { Scaffold } from '@/kit/widgets/scaffold';
import { settings } from '@/platform/settings';

/** A tab of the long-video home that is no channel; the local service has none. */
function Tab({ category }: { category: LongVideoCategory }) {
  const [isSignedIn, setSignedIn] = useState(false);
  // The order matters: address, local data, user. If a step fails, isSignedIn stays false and only
  // the title is shown.
  useEffect(() => {
    ServerConfig.baseUrl = settings().discovery.direct;
    void StorageService.ensureLocalDataLoaded()
      .then(() => UserAPI.getInfo())
      .then(() => setSignedIn(true));
  }, []);
  return (
    <Scaffold title={category.tabName} scrolls={false}>
      {isSignedIn && <VideoListPage args={category} />}
    </Scaffold>
  );
}

/**
 * What both categories have in common: they refer to no channel.
 */
const fixed = { refChannelId: 0, isSystemDefault: false };
const nature: LongVideoCategory = { ...fixed, id: 1, tabName: '自然', tags: [] };
const scenery: LongVideoCategory = { ...fixed, id: -2000, tabName: '风光', tags: ['雪山', '延时', '城市'] };

export const Category = () => <Tab category={nature} />;
export const Topic = () => <Tab category={scenery} />;
