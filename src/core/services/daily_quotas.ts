import type { VideoModel } from '@/domain/models/video';
import { phone } from '@/platform/phone';
import { ServerConfig } from '../globals/server_config';
import { SessionStore } from '../globals/session_store';
import { BlocObj } from '../state/bloc_obj';
import { isBought } from '../state/viewer_marks';
import { StorageService } from './storage_service';

const freePlays = 3;
const freePlaysWithPhone = 8;
/** So many more are free for an account that has a phone number. */
export const playsForPhone = freePlaysWithPhone - freePlays;
/** Downloads a day by member level; the levels above have no limit that anyone reaches. */
const downloads = [0, 3, 5];
const unlimited = 9999;

/** Undefined where there is no limit. */
export const downloadsADay = (level: number): number | undefined => downloads[level];

const isToday = (time: number): boolean => new Date(time).toDateString() === new Date(phone.now()).toDateString();

const remember = (change: Parameters<typeof StorageService.changeLocalData>[0]) =>
  void StorageService.changeLocalData(change).catch(() => {});

/** 1 may play, 2 must be bought first, -1 the free plays of the day are used up. */
export type PlayCode = 1 | 2 | -1;

/** Those that were paid for with a free play stay open on another day, until the first play of that day. */
const hasCounted = ({ id }: VideoModel): boolean => SessionStore.localData.played_videoids.includes(id);

const isForAll = ({ price, ext_info }: VideoModel, isVip: boolean): boolean =>
  !ServerConfig.playGateEnabled ||
  ServerConfig.verifyingMode ||
  (BlocObj.user.isLogin && BlocObj.user.currentUser?.id === ext_info.user_id) ||
  (price <= 0 && isVip);

/** Changes nothing, however often it is asked. */
export function playCodeOf(video: VideoModel, isVip: boolean): PlayCode {
  if (isForAll(video, isVip)) return 1;
  if (video.price > 0) return isBought(video) ? 1 : 2;
  const { play_lastdate, played_free } = SessionStore.localData;
  if (hasCounted(video) || !isToday(play_lastdate)) return 1;
  const { isLogin, currentUser: user } = BlocObj.user;
  return isLogin && played_free < (user?.phone ? freePlaysWithPhone : freePlays) ? 1 : -1;
}

/** A free play is counted once for each video. */
export function countPlay(video: VideoModel, isVip: boolean): void {
  if (isForAll(video, isVip) || video.price > 0 || hasCounted(video)) return;
  const { play_lastdate, played_free, played_videoids } = SessionStore.localData;
  const before = isToday(play_lastdate) ? { free: played_free, ids: played_videoids } : { free: 0, ids: [] };
  remember({ play_lastdate: phone.now(), played_free: before.free + 1, played_videoids: [...before.ids, video.id] });
}

function downloadsToday(): number {
  const { download_lastdate, download_count } = SessionStore.localData;
  return isToday(download_lastdate) ? download_count : 0;
}

/** A download was begun. */
export const countDownload = (): void =>
  remember({ download_count: downloadsToday() + 1, download_lastdate: phone.now() });

/** What is left of today's downloads. */
export function downloadsLeft(): number {
  const { isLogin, currentUser: user } = BlocObj.user;
  if (!isLogin || !user) return 0;
  return Math.max(0, (downloads[user.vip_level] ?? unlimited) - downloadsToday());
}
