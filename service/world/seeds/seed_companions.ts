import { pictureOf, companions as seeds } from '../../content';
import type { CompanionOption, Companions } from '../works/companions';

/**
 * Each with the sign before its name, some for one gender only. New ones go to the end, so that those that people have
 * chosen keep their numbers.
 */
const OPTIONS: [CompanionOption['type'], choices: string[], gender?: string][] = [
  ['gender', ['♀ 女', '♂ 男']],
  ['age', [' 18-22', ' 23-27', ' 28-32', ' 33-40', ' 41-50']],
  ['personality', ['☾ 温柔', '☀ 开朗', '☘ 安静', '☺ 幽默', '✎ 细心', '⚡ 直率']],
  ['relationship', ['☕ 朋友', '♥ 恋人', '⚑ 搭子', '✉ 同事', '⌂ 邻居']],
  ['role', ['♫ 倾听者', '✈ 旅伴', '✍ 读书伙伴', '★ 运动搭档', '♨ 厨房帮手']],
  [
    'personality_tag',
    [' 爱笑', ' 会做饭', ' 爱旅行', ' 爱读书', ' 早起', ' 夜猫子', ' 慢热', ' 养猫', ' 爱拍照', ' 话不多'],
  ],
  ['relationship', ['✿ 闺蜜'], '女'],
  ['relationship', ['⚓ 兄弟'], '男'],
  ['role', ['☏ 知心姐姐'], '女'],
  ['role', ['⚒ 可靠大哥'], '男'],
];

/** The public companions, all grown-ups, and what a person can choose for one of their own. */
export function seedCompanions(companions: Companions, now: number): void {
  const { options } = companions;
  for (const [type, choices, gender_filter] of OPTIONS) {
    for (const [icon = '', name = ''] of choices.map((each) => each.split(' '))) {
      const sort_index = options.filter((each) => each.type === type).length;
      options.push({ id: options.length + 1, type, name, icon, sort_index, ...(gender_filter && { gender_filter }) });
    }
  }
  const named = (type: CompanionOption['type'], name: string) =>
    companions.options.filter((each) => each.type === type && each.name === name);
  seeds.forEach((seed, at) => {
    const avatar = pictureOf(`avatars/companion-${seed.picture}`);
    companions.add({
      id: 901 + at,
      owner: undefined,
      avatar,
      detail_images: [avatar, ...(seed.more ?? []).map(pictureOf)],
      nickname: seed.nickname,
      gender: seed.gender,
      age: seed.age,
      relationship: seed.relationship,
      personality: seed.personality,
      appearance: seed.appearance,
      occupation: seed.occupation,
      preference: seed.preference,
      story_background: seed.story,
      introduction: seed.introduction,
      personality_tags: seed.tags,
      options: [...named('relationship', seed.relationship), ...named('personality', seed.personality)],
      collected: seed.collected,
      time: now - (at + 1) * 86_400_000,
    });
  });
}
