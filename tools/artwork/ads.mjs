// The local service's advertisements: a picture for the shape of each place, with the words in it.
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { shoot, webp } from './studio.mjs';

const service = join(import.meta.dirname, '../../service');
const list = JSON.parse(await readFile(join(service, 'world/seeds/advertisements.json'), 'utf8'));

/** Width and height on a phone 393 wide, and where the client puts the word "广告": the words keep clear of it. */
const shapes = {
  splash: [393, 852, 'below'],
  popup: [236, 236, 'below'],
  recommend_page_top_large_image: [369, 166, 'below'],
  long_video_list_embed: [369, 180, 'below'],
  long_video_play_page: [369, 92, 'below'],
  long_video_play_page_recommend: [369, 92, 'below'],
  player_pause: [283, 159, 'below'],
  community_list_embed: [345, 180, 'apart'],
  // 100 high in one place and 110 in the other: the lower one cuts a little above and below.
  profile_center: [369, 110, 'below'],
  ai_drama_banner: [369, 184, 'above'],
  ai_drama_recommend_page: [369, 80, 'above'],
};

const draw =
  ({ place, title, line, ground }) =>
  async () => {
    const [width, height, mark] = shapes[place];
    const isStrip = width / height > 3;
    const picture = (await readFile(join(service, 'media', `${ground}.webp`))).toString('base64');
    const size = isStrip ? 19 : place === 'splash' ? 30 : 22;
    const html = `<style>
        .shade { position: absolute; inset: 0; background: linear-gradient(100deg, rgb(14 10 24 / .62), rgb(14 10 24 / 0) 68%), linear-gradient(rgb(14 10 24 / 0) 40%, rgb(14 10 24 / ${line && width === height ? 0.9 : 0.34})) }
        .words { position: absolute; left: 16px; bottom: ${place === 'splash' ? 84 : mark === 'below' ? 36 : isStrip ? 26 : 18}px; color: #fff; text-shadow: 0 1px 6px rgb(0 0 0 / .3) }
        h1 { font-size: ${size}px; line-height: ${size + 8}px; font-weight: 700 }
        p { margin-top: 1px; font-size: ${place === 'splash' ? 16 : 13}px; line-height: 1.5; opacity: .92 }
      </style>
      <img class="ground" src="data:image/webp;base64,${picture}" style="filter: saturate(.9); object-position: 100% 50%">
      <div class="shade"></div>
      <div class="words"><h1>${title}</h1>${line ? `<p>${line}</p>` : ''}</div>`;
    return webp(await shoot(html, { width, height, scale: 2.5 }), 84);
  };

/** By their places under service/media. */
export const ads = Object.fromEntries(list.filter(({ ground }) => ground).map((ad) => [`ads/${ad.id}.webp`, draw(ad)]));
