const childWords =
  /未成年|小学生|初中生|中学生|高中生|萝莉|正太|幼女|幼童|(?<![二三四五六七八九])十[一二三四五六七]?岁|(?<!十)[一二三四五六七八九]岁/;

/**
 * Whether a companion is a grown-up, as far as words can tell: their stated age, such as "28" or "28-32", and every
 * age that the texts name.
 */
export function isGrownUp(age: string, texts: readonly string[]): boolean {
  const all = texts.join('\n');
  const ages = [...all.matchAll(/(\d{1,3})\s*(?:岁|周岁|歲|years? old)/gi)].map((each) => Number(each[1]));
  const stated = /\d+/.exec(age)?.[0];
  if (stated !== undefined) ages.push(Number(stated));
  return ages.every((each) => each >= 18) && !childWords.test(all);
}

export const grownUpsOnly = '角色年龄须满18岁';
