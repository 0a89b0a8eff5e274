/*
 * Lists the short videos as compact rows and turns them into full `Video` records when the module
 * loads. `row` only names the columns; `makeVideo` derives the hash, age, counts and comments from
 * the cover and the row's place. Two rows may play one clip, as `clips/sakura` and `tall/cherry`
 * both play `sakura`, but a cover may appear only once, because the video's hash comes from it.
 * Renaming a cover therefore gives the video another playlist address, other counts and other
 * comments.
 */
import type { CreatorKey } from '../creators';
import type { Video } from '../types';
import { makeVideo, type VideoRow } from './make';

/**
 * A row without `sale` carries `undefined` there, which `makeVideo` replaces with a price and a
 * preview of 0. With `[200, 8]` the video costs 200 fen and shows 8 seconds before it is bought.
 */
const row = (
  cover: string,
  clip: string,
  title: string,
  by: CreatorKey,
  tags: string[],
  seconds: number,
  sale?: [number, number],
): VideoRow => ({ cover, clip, title, by, tags, seconds, sale });

// Newest first; neighbours differ in subject and colour.
const rows: VideoRow[] = [
  row('clips/aurora', 'aurora', '极光落在湖面上的那一夜', 'dapeng', ['极光', '星空', '露营'], 32),
  row('clips/window_cat', 'window_cat', '它每天傍晚都在这里等', 'cat-orange', ['猫咪', '日落', '治愈'], 28),
  row('clips/shore', 'shore', '无人机下的海岸线', 'afeng', ['航拍', '大海', '夏天'], 40),
  row('tall/presents', 'presents', '拆礼物的声音有多治愈', 'rabbit-face', ['开箱', '礼物', '解压'], 24),
  row('clips/jellyfish', 'jellyfish', '和水母一起慢慢呼吸', 'haisheng', ['海洋', '水母', '治愈'], 48),
  row('clips/ramen', 'ramen', '深夜这碗面，汤要喝完', 'zhangge', ['拉面', '美食', '深夜'], 30),
  row('clips/sakura', 'sakura', '三月的风里全是花瓣', 'nanqiao', ['樱花', '春天', '治愈'], 32),
  row('clips/night_drive', 'night_drive', '午夜公路，一直开到天亮', 'dongye', ['夜路', '霓虹', '电子乐'], 36),
  row('tall/sprout', 'sprout', '种子发芽的第七天', 'maizi', ['种植', '记录', '春天'], 18),
  row('clips/koi', 'koi', '看锦鲤游一圈，好运来一天', 'frog-face', ['锦鲤', '荷塘', '解压'], 32),
  row('clips/lighthouse', 'lighthouse', '守塔人点亮了今晚的灯', 'yuanshan', ['灯塔', '海边', '日落'], 32),
  row('clips/marbles', 'marbles', '弹珠一直滚，停不下来', 'frog-face', ['弹珠', '解压', '玩具'], 56),
  row('clips/campfire', 'campfire', '围着篝火，什么都不用说', 'dapeng', ['篝火', '露营', '星空'], 42),
  row('clips/kites', 'kites', '风刚刚好，去放风筝吧', 'qinghe', ['风筝', '夏天', '亲子'], 32),
  row('tall/neon-alley', 'neon_alley', '雨停之后的霓虹小巷', 'yudi', ['城市', '夜晚', '下雨'], 26, [200, 8]),
  row('clips/latte', 'latte', '一杯拿铁的工夫', 'mocha', ['咖啡', '早晨', '慢生活'], 32),
  row('clips/autumn_road', 'autumn_road', '跟着一辆车穿过秋天', 'afeng', ['秋天', '公路', '航拍'], 32),
  row('clips/snow_street', 'snow_street', '小镇今晚下雪了', 'nuannuan', ['下雪', '小镇', '冬天'], 36),
  row('tall/popsicles', 'popsicles', '在家做四种颜色的冰棒', 'tangyuan', ['夏天', '教程', '甜品'], 45),
  row('clips/fireworks', 'fireworks', '江边的烟花，等了一整年', 'yudi', ['烟花', '夜景', '节日'], 24),
  row('clips/pottery', 'pottery', '一团泥巴的三次变身', 'taobai', ['陶艺', '手作', '解压'], 54),
  row('tall/waterfall', 'waterfall', '走了两小时山路，值了', 'yuanshan', ['瀑布', '徒步', '夏天'], 22),
  row('clips/dusk', 'dusk', '退潮以后，天空在脚下', 'linxi', ['黄昏', '海边', '治愈'], 32),
  row('tall/cat', 'yarn_cat', '一团毛线，快乐一下午', 'xiaoyu', ['猫咪', '萌宠', '日常'], 19),
  row('clips/ski', 'ski', '今年的第一场粉雪', 'suda', ['滑雪', '运动', '航拍'], 24),
  row('clips/sky_lanterns', 'sky_lanterns', '把愿望放到天上去', 'nuannuan', ['孔明灯', '节日', '夜晚'], 36),
  row('tall/look-up', 'look_up', '抬头才发现，楼也在看天', 'yudi', ['城市', '日常', '天空'], 15),
  row('clips/balloons', 'balloons', '清晨五点，热气球升起来了', 'nanqiao', ['热气球', '日出', '旅行'], 32),
  row('tall/paper-cave', 'paper_cave', '剪出一个月亮山洞', 'luoluo', ['纸艺', '解压', '手工'], 38, [100, 6]),
  row('clips/wet_window', 'wet_window', '雨夜，窗外的城市化开了', 'muyu', ['下雨', '城市', '夜晚'], 48),
  row('tall/noodle-box', 'noodle_box', '深夜外带的一盒炒面', 'apo', ['夜宵', '美食', '小吃'], 21),
  row('clips/window_seat', 'window_seat', '一万米高空的靠窗座位', 'nanqiao', ['飞机', '云海', '旅行'], 32),
  row('tall/astronaut', 'astronaut', '如果有一天走到那颗星球', 'qingtian', ['科幻', '太空', '想象'], 30),
  row('clips/cloud_sail', 'cloud_sail', '在云上开船', 'xiongbao', ['云海', '幻想', '治愈'], 28),
  row('tall/silk-teal', 'silk_teal', '盯着看三十秒，心就静了', 'frog-face', ['解压', '艺术', '流体画'], 32),
  row('tall/dunes', 'dunes_tall', '风把沙丘重新画了一遍', 'yuanshan', ['沙漠', '风景', '徒步'], 27),
  row('tall/city', 'city_tall', '这座城市的晚高峰，从楼顶看是这样', 'yudi', ['城市', '夜景', '延时'], 28),
  row('tall/cherry', 'sakura', '花期只有七天', 'aning', ['樱花', '春天', '记录'], 16),
  row('tall/milky-way', 'milky_way_tall', '关掉所有灯，抬头看', 'chenmo', ['星空', '治愈', '摄影'], 34),
  row('tall/beach', 'shore', '一艘小船和一整片蓝', 'haisheng', ['航拍', '大海', '小船'], 32),
  row('tall/snow-dawn', 'alpine_tall', '日照金山只有八分钟', 'linxi', ['雪山', '日出', '摄影'], 28),
  row('tall/jellyfish', 'jellyfish', '水母夜灯，看到困', 'chick-face', ['海洋', '助眠', '水母'], 60),
  row('tall/balloons', 'balloons', '飞过云海的热气球', 'afeng', ['旅行', '日出', '热气球'], 32),
  row('tall/lighthouse', 'lighthouse', '灯塔亮起的瞬间', 'haisheng', ['海边', '夜色', '灯塔'], 16),
  row('tall/rain', 'wet_window', '下雨天，适合坐末班车', 'muyu', ['雨天', '城市', '末班车'], 32),
  row('tall/dusk-umbrella', 'dusk', '晚霞把整片沙滩染红了', 'chick-face', ['日落', '治愈', '海边'], 32),
  row('tall/cloud-night', 'cloud_night', '月光下的云海小船', 'fox', ['动画', '睡前', '云海'], 28),
  row('tall/aurora', 'aurora', '极光爆发的那十秒', 'linxi', ['极光', '旅行', '夜色'], 16, [200, 5]),
];

/**
 * Ids count down while the index counts up: with 48 rows the first gets 2048 and the last 2001. A
 * new row at the top takes 2049 and leaves the other ids alone, while one put in further down
 * raises the id of every row above it. Ages follow the index too: index 0 is 22 minutes old, and
 * rows below a new one move a step back in time. `long: false` also sets the upright size, 360 by
 * 640.
 */
export const shortVideos: Video[] = rows.map((entry, index) =>
  makeVideo(entry, 2000 + rows.length - index, index, { long: false, category: -1 }),
);
