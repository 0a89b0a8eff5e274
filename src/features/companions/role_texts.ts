/*
 * Turns the fields of a role into the short texts that cards and pages show. The usual order is
 * the role's own field first, then the names of its options of a matching type, and for some a
 * fixed text at the end.
 */
import type { AIRole } from '@/domain/models/companion';

/** The names of a role's options of these kinds. */
const optionNames = ({ options }: AIRole, ...types: string[]): string[] =>
  options.filter(({ type }) => types.includes(type)).map(({ name }) => name);

/**
 * Passes over undefined and '' alike and gives '' when nothing is left. A text of blanks would
 * count as present, which is why statusLabel trims its tag first.
 */
const firstOf = (...texts: (string | undefined)[]): string => texts.find((text) => text) ?? '';

/** The one word on a role's card. */
export const statusLabel = (role: AIRole, otherwise: string): string =>
  firstOf(role.personality_tags.split(',')[0]?.trim(), optionNames(role, 'personality')[0], otherwise);

/** The one line on a role's card. */
export const description = (role: AIRole): string =>
  firstOf(
    role.introduction,
    [role.relationship, role.occupation].filter((text) => text !== '').join(' · '),
    optionNames(role, 'relationship', 'role').join(' · '),
    '点击开始聊天',
  );

export function genderAndAge(role: AIRole): string {
  // The age is tested before '岁' is added, so an empty one leaves '' for the filter and not a lone
  // '岁'. '女' and '22' give '女·22岁'; the options are asked only when both are missing.
  const stated = [role.gender, role.age && `${role.age}岁`].filter((text) => text !== '');
  return (stated.length > 0 ? stated : optionNames(role, 'gender', 'age')).join('·');
}

export const occupation = (role: AIRole): string => firstOf(role.occupation, optionNames(role, 'role').join('·'));
export const relationship = (role: AIRole): string =>
  firstOf(role.relationship, optionNames(role, 'relationship').join('·'));
export const personality = (role: AIRole): string =>
  firstOf(role.personality, optionNames(role, 'personality').join('·'));

export function tagsOf(role: AIRole): string[] {
  // Splitting '' gives [''] and not an empty list; without the filter a role without tags would
  // never reach the names of its options.
  const tags = role.personality_tags.split(',').filter((tag) => tag.trim() !== '');
  return tags.length > 0 ? tags : role.options.map(({ name }) => name);
}

export const monologue = (role: AIRole): string =>
  firstOf(
    role.introduction,
    role.story_background,
    '如果你是一阵风，我愿意做那片追随你的落叶。在这个数字世界里，只有你是最真实的温度。',
  );

/** "她", or "他" for a man. */
export const pronoun = ({ gender }: AIRole): string => (gender === '男' ? '他' : '她');
