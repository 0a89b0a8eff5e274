import { AiDramaJson } from './json';

export interface AiDramaTag {
  readonly id: number;
  readonly name: string;
}

export const AiDramaTag = {
  /** The first name of each id. */
  parseList(value: unknown): AiDramaTag[] {
    const tags = AiDramaJson.parseList([...AiDramaJson.listOf(value)], ({ id, name }) => ({
      id: AiDramaJson.toInt(id),
      name: AiDramaJson.toStr(name).trim(),
    }));
    return tags.filter(({ id, name }, at) => id > 0 && name !== '' && tags.findIndex((tag) => tag.id === id) === at);
  },
};
