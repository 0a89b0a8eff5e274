/*
 * Gives clients their configuration, advertisements and announcements, and accepts reports. How
 * long the device's account has existed and whether the world is quiet decide what may open by
 * itself. The configuration includes the whole advertisement answer, so a change there shows in
 * both calls.
 */
import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { adFilms } from '../content';
import { Refusal } from '../refusal';
import { adsFor, feedAds, NOTICES, preRolls, splashFor } from '../world/seeds/notices';
import { isShort } from '../world/works/video';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;

/**
 * Whether an advertisement may open by itself. Whoever is here for the first time has enough to take in; in a quiet
 * world, which suits tests, none ever does.
 */
function mayOpen({ device, world, now }: Call, knownFor: number): boolean {
  // The lookup goes by device and may find no account, which counts as too new.
  const account = world.accounts.get(device.user_guid);
  return !world.settings.quiet && account !== undefined && now - account.register_time >= knownFor;
}

function ads(call: Call) {
  const { address, world } = call;
  const withPopups = mayOpen(call, DAY);
  // Only free short videos serve the feed advertisements, and the first three of them are taken.
  const films = world.videos.published().filter((each) => isShort(each) && each.price === 0);
  return {
    ads: adsFor(address).filter(
      ({ display_position: place }) => place !== 'splash' && (withPopups || place !== 'popup'),
    ),
    video_header_ads: preRolls(adFilms),
    short_video_ads: feedAds(films.slice(0, 3)),
  };
}

/**
 * The two waits differ: an account two hours old gets the splash, which needs a minute, but no
 * popups yet, which need a day.
 */
function config(call: Call) {
  const { address, world } = call;
  return {
    update_server: address,
    res_server: `${address}/`,
    m3_server: `${address}/`,
    ts_server: `${address}/`,
    new_server: '',
    qun: `${address}/help`,
    // The first start may have asked for something else already, which makes the account.
    splash: mayOpen(call, MINUTE) ? splashFor(address) : [],
    ...ads(call),
    version: [
      { key: 'version_number', value: world.release.version },
      { key: 'version_log', value: '播放更顺滑，启动更快' },
      { key: 'ios_update_url', value: '' },
    ],
  };
}

function notices({ world }: Call) {
  // A quiet world gets copies with `display_type` 1, so the shared table keeps its own values for
  // other worlds.
  if (!world.settings.quiet) return NOTICES;
  const stripsOnly = Object.entries(NOTICES).map(([type, list]) => [
    type,
    list.map((each) => ({ ...each, display_type: 1 })),
  ]);
  return Object.fromEntries(stripsOnly);
}

export const other: Handlers = {
  '/config': config,
  '/ad/list': ads,
  '/ad/report': ({ params }) => {
    if (!['view', 'click'].includes(params.text('visit_type'))) throw new Refusal(Code.wrongParameter, '参数错误');
    return {};
  },
  '/announcement/list': notices,
  '/bug_report': ({ params }) => {
    if (params.text('message') === '') throw new Refusal(Code.wrongParameter, '请填写反馈内容');
    return {};
  },
};
