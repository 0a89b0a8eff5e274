import type { AIOption, AIRole } from '@/domain/models/companion';

/** In the order in which they are shown, asked for and sent. */
export const sections = ['gender', 'age', 'personality', 'relationship', 'role'] as const;
export type Section = (typeof sections)[number];

type Options = ReadonlyMap<string, readonly AIOption[]>;
type Chosen = Readonly<Partial<Record<Section, AIOption>>>;

/** "温 柔" and "温柔" are the same word. */
const wordIn = (text: string): string => text.replace(/\s/g, '').toLowerCase();
const wordOf = ({ name }: AIOption): string => wordIn(name);

/** One option for each word: the chosen one where two are alike, else the first. */
function oncePerWord(options: readonly AIOption[], chosen?: AIOption): AIOption[] {
  const byWord = new Map<string, AIOption>();
  for (const option of options) {
    const word = wordOf(option);
    if (word !== '' && (!byWord.has(word) || option.id === chosen?.id)) byWord.set(word, option);
  }
  return [...byWord.values()];
}

const offeredTo = (gender: AIOption | undefined) => (option: AIOption) =>
  !gender || !option.gender_filter || option.gender_filter === gender.name;

/** What a section offers, given what was chosen so far. */
export function visibleOptions(options: Options, section: Section, chosen: Chosen): AIOption[] {
  const group = options.get(section) ?? [];
  const isForAll = section === 'gender' || section === 'age';
  return oncePerWord(isForAll ? group : group.filter(offeredTo(chosen.gender)), chosen[section]);
}

export const visibleTags = (options: Options, gender: AIOption | undefined): AIOption[] =>
  oncePerWord((options.get('personality_tag') ?? []).filter(offeredTo(gender)));

interface Matched {
  chosen: Chosen;
  tagIds: ReadonlySet<number>;
  /** The role's personality, where somebody wrote it and did not choose it. */
  personality: string;
}

/** What was chosen for a role that is being changed. */
export function matchRole(role: AIRole, options: Options): Matched {
  const chosen: Partial<Record<Section, AIOption>> = {};
  for (const section of sections) {
    const group = options.get(section) ?? [];
    const ids = new Set(role.options.filter(({ type }) => type === section).map(({ id }) => id));
    const byId = group.findLast(({ id }) => ids.has(id));
    // A choice saved beside a description changes the role's words and not its options.
    const stated = section === 'role' ? '' : wordIn(role[section]);
    const isStated = (option: AIOption) => stated !== '' && wordOf(option) === stated;
    chosen[section] = byId && isStated(byId) ? byId : (group.find(isStated) ?? byId);
  }
  for (const section of ['gender', 'age', 'relationship'] as const) {
    const text = role[section];
    if (text !== '') chosen[section] ??= options.get(section)?.find(({ name }) => name !== '' && text.includes(name));
  }
  const tags = new Set(role.personality_tags.split(',').map((tag) => tag.trim()));
  const tagged = (options.get('personality_tag') ?? []).filter(({ name }) => tags.has(name));
  const isChosen = chosen.personality !== undefined && wordOf(chosen.personality) === wordIn(role.personality);
  return {
    chosen,
    tagIds: new Set(tagged.map(({ id }) => id)),
    personality: isChosen ? '' : role.personality,
  };
}
