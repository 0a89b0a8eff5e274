/*
 * Checks how options are narrowed to what a person may choose, and how a saved role is turned back
 * into choices. All cases share one small set of groups and compare ids, which tells options apart
 * even where their words are alike.
 */
import { expect, it } from 'vitest';
import { AIOption, AIRole } from '@/domain/models/companion';
import { matchRole, visibleOptions, visibleTags } from './role_options';

const option = (id: number, type: string, name: string, gender_filter: string | null = null) =>
  AIOption.of({ id, type, name, gender_filter });
const woman = option(1, 'gender', '女');
/**
 * Built around the edge cases: 6 and 7 are one word with and without a space, 8 is blank, and 4
 * and 10 are for "男" alone.
 */
const groups = new Map([
  ['gender', [woman, option(2, 'gender', '男')]],
  ['age', [option(3, 'age', '23-27')]],
  ['relationship', [option(4, 'relationship', '男友', '男'), option(5, 'relationship', '朋友')]],
  ['personality', [option(6, 'personality', '温柔'), option(7, 'personality', '温 柔'), option(8, 'personality', ' ')]],
  ['personality_tag', [option(9, 'personality_tag', '甜美'), option(10, 'personality_tag', '胡子', '男')]],
]);
const ids = (options: readonly AIOption[]) => options.map(({ id }) => id);

it('offers each word once, and nothing that belongs to another gender', () => {
  expect(ids(visibleOptions(groups, 'personality', {}))).toEqual([6]);
  // Option 7 takes the place of 6 because it is the chosen one.
  expect(ids(visibleOptions(groups, 'personality', { personality: option(7, 'personality', '温 柔') }))).toEqual([7]);
  expect(ids(visibleOptions(groups, 'relationship', { gender: woman }))).toEqual([5]);
  expect(ids(visibleOptions(groups, 'role', {}))).toEqual([]);
  expect(ids(visibleTags(groups, woman))).toEqual([9]);
});

it('finds again what was chosen for a role', () => {
  const role = AIRole.of({
    options: [option(7, 'personality', '温 柔')],
    gender: '女',
    relationship: '多年的朋友',
    personality_tags: '甜美, 没有这个',
  });
  // The relationship is found inside a longer text: "多年的朋友" contains "朋友", hence 5. No age is
  // stated, so none is chosen, and the unknown tag is dropped.
  const { chosen, tagIds } = matchRole(role, groups);
  expect([chosen.gender?.id, chosen.personality?.id, chosen.relationship?.id, chosen.age]).toEqual([
    1,
    7,
    5,
    undefined,
  ]);
  expect([...tagIds]).toEqual([9]);
});

it.each([
  ['a choice that came back as a word', '温柔', [6, '']],
  ['a choice that was changed beside a description', '幽默', [11, '']],
  ['what somebody wrote', '温柔又幽默', [6, '温柔又幽默']],
])('knows %s', (_, personality, expected) => {
  const more = new Map([
    ...groups,
    ['personality', [...groups.get('personality')!, option(11, 'personality', '幽默')]],
  ]);
  // The role's options name 6 in each case. "幽默" equals option 11, which wins over the id; "温柔又幽默"
  // equals no option, so 6 stays and the text is kept as written.
  const found = matchRole(AIRole.of({ options: [option(6, 'personality', '温柔')], personality }), more);
  expect([found.chosen.personality?.id, found.personality]).toEqual(expected);
});
