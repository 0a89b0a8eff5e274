import { counter, fraction, pick } from './seeded';
import type { Creator } from './types';

const names = [
  '半糖去冰',
  '今天也要散步',
  '南山有台',
  '一只鲸',
  '阿布不吃香菜',
  '三楼的灯',
  '林间小鹿',
  '周末见',
  '老陈说两句',
  '慢慢来比较快',
  '青柠气泡水',
  '云朵收藏家',
  '北方有雪',
  '七分熟',
  '麦田守夜人',
  '小满未满',
  '一盏茶的工夫',
  '骑车去海边',
  '薄荷糖',
  '拾光者',
  '夜航船',
  '隔壁王同学',
  '桂花落了',
  '晚风有信',
  '橙子味的夏天',
  '阿黎',
  '不写完不睡',
  '山有木兮',
  '大鱼',
  '栗子',
];
const provinces = ['广东', '四川', '浙江', '江苏', '山东', '湖北', '辽宁', '陕西', '云南', '福建'];

/** People who watch and write but publish nothing. They have no picture of their own. */
export const viewers: Creator[] = names.map((name, index) => ({
  id: 301 + index,
  name,
  avatar: '',
  signature: '',
  vipLevel: index % 9 === 4 ? 2 : 0,
  // Whom they know is all in the lists.
  fans: 0,
  follows: 0,
  likes: counter(`likes ${name}`, 1, 500),
  province: pick(`province ${name}`, provinces),
  // Whoever came later has the higher number.
  age: Math.round((20 + ((names.length - index - fraction(`age ${name}`)) / names.length) * 900) * 24 * 60),
}));
