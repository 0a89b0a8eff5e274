/*
 * Holds the fixed cast of authors and derives their profiles from it. Other content names an
 * author by key, and `creatorId` turns that into the id that goes into posts and dramas. Counters
 * come from the key, so they are the same at each start.
 */
import { counter, fraction } from './seeded';
import type { Creator } from './types';

/**
 * Ages are counted in minutes.
 */
const DAY = 24 * 60;

/**
 * The position decides the id and the level, so add new people at the end; inserting one shifts
 * everybody after it. `as const` keeps the keys literal for `CreatorKey`.
 */
const people = [
  ['xiaoman', '小满', '在厨房里过四季。', '江苏'],
  ['ake', '阿科', '把复杂的事讲简单，一周两更。', '广东'],
  ['nanqiao', '南乔', '住过十七座小城，还想再住十七座。', '浙江'],
  ['laozhou', '老周', '退休第六年，学会了剪视频。', '福建'],
  ['keke', '可可', '唱片店里长大的人。', '上海'],
  ['dongye', '冬也', '白天写代码，晚上写合成器。', '北京'],
  ['maizi', '麦子', '种地，做饭，晒太阳。', '河南'],
  ['afeng', '阿峰', '从天上看，路都会拐弯。', '云南'],
  ['tangyuan', '汤圆', '甜品不会问你为什么难过。', '四川'],
  ['muyu', '沐雨', '收集雨声、风声和末班车的声音。', '湖南'],
  ['xiongbao', '熊抱抱', '每周一集小动画，抱一下再睡。', '重庆'],
  ['qiubai', '秋白', '一支笔，一张纸，一个下午。', '安徽'],
  ['linxi', '林溪', '追着光走的风光摄影师。', '西藏'],
  ['xiaoyu', '小鱼干', '三只猫一条狗的铲屎官。', '湖北'],
  ['zhangge', '张哥', '替大家先尝一口。', '陕西'],
  ['mocha', '摩卡不加糖', '社区咖啡店店主，七点半开门。', '上海'],
  ['yudi', '雨滴', '只拍下雨天和夜晚的城市。', '广东'],
  ['shitou', '石头', '体育老师，动作只教三遍。', '山东'],
  ['luoluo', '洛洛', '剪刀、胶水和一点耐心。', '江西'],
  ['chenmo', '沉默的羊', '郊外有台望远镜，欢迎来看星星。', '青海'],
  ['nuannuan', '暖暖', '记录小镇的冬天。', '黑龙江'],
  ['dapeng', '大鹏', '周五下班就进山。', '贵州'],
  ['qingtian', '晴天娃娃', '今天的为什么，今天讲明白。', '天津'],
  ['xingye', '星野', '一个人做游戏，第三年。', '北京'],
  ['cat-orange', '橘子汽水', '十二斤，拒绝减肥。', '四川'],
  ['dog-shiba', '豆柴', '主人说我会打字了。', '浙江'],
  ['panda', '竹子不够吃', '吃完这根就去上班。', '四川'],
  ['fox', '小狐说', '讲一个五分钟的故事给你听。', '吉林'],
  ['rabbit-face', '兔牙牙', '手账、文具和下午茶。', '广西'],
  ['penguin-face', '南极来客', '海洋馆饲养员，企鹅比我准时。', '辽宁'],
  ['frog-face', '一只呱', '专治心烦，点开就好。', '湖南'],
  ['chick-face', '小黄今天早睡', '连续早睡第九天，希望保持。', '河北'],
  ['yuanshan', '远山', '用脚量过的路，才算走过。', '新疆'],
  ['aning', '阿宁的花田', '四十亩花，一个人，一只猫。', '云南'],
  ['laogu', '钟表匠老顾', '修表四十年，快慢都有数。', '上海'],
  ['taobai', '陶小白', '泥巴有自己的脾气。', '江西'],
  ['haisheng', '海生', '一年有两百天在水下。', '海南'],
  ['suda', '苏打', '雪季在山上，夏天在等雪。', '吉林'],
  ['qinghe', '青禾', '回乡第四年，梯田是我的办公室。', '广西'],
  ['apo', '巷口阿婆', '摊子不大，料很足。', '福建'],
] as const;

/**
 * A misspelt author in a content row thus fails the type check.
 */
export type CreatorKey = (typeof people)[number][0];

/**
 * For example, xiongbao at index 10 gets id 111 and, as 10 % 8 is 2, level 3. Ages run from 200 to
 * 1,600 days.
 */
export const creators: Creator[] = people.map(([key, name, signature, province], index) => ({
  id: 101 + index,
  name,
  avatar: `avatars/${key}`,
  signature,
  vipLevel: [0, 0, 3, 0, 4, 1, 0, 2][index % 8]!,
  fans: counter(`fans ${key}`, 900, 1_600_000),
  follows: counter(`follows ${key}`, 12, 480),
  likes: counter(`likes ${key}`, 9_000, 9_000_000),
  province,
  age: Math.round((200 + fraction(`age ${key}`) * 1400) * DAY),
}));

/**
 * Has to count from 101 just as `creators` does, or content would point to the wrong author.
 */
const ids = new Map<string, number>(people.map(([key], index) => [key, 101 + index]));

export const creatorId = (key: CreatorKey): number => ids.get(key)!;

/**
 * Takes only ids of `creators`; for another id nothing is found and reading `province` throws.
 */
export const provinceOf = (id: number): string => creators.find((each) => each.id === id)!.province;
