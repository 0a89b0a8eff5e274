/*
 * Reads a list of tags, bare or under "list", into id and name pairs without repeated ids.
 */
import { eachOnce } from '../../identity';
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
    // Runs before `eachOnce`, so that a nameless entry can't use up an id that a later entry
    // names.
    const named = tags.filter(({ id, name }) => id > 0 && name !== '');
    return eachOnce(named, ({ id }) => id);
  },
};
