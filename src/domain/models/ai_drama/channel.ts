import type { JsonObject } from '../../parse';
import { AiDrama } from './drama';
import { AiDramaJson } from './json';

const { toInt, toStr, toBool, listOf, parseList } = AiDramaJson;

export interface AiDramaChannel {
  readonly id: number;
  readonly name: string;
  /** Shows floors of dramas; the others one list in several orders. */
  readonly isDefault: boolean;
}

export const AiDramaChannel = {
  tryParse(json: JsonObject): AiDramaChannel | undefined {
    const id = toInt(json.id);
    if (id < 1) return undefined;
    return { id, name: toStr(json.name), isDefault: toBool(json.is_system_default ?? json.is_default) };
  },

  /** The first of each id. */
  parseList(value: unknown): AiDramaChannel[] {
    const channels = parseList([...listOf(value)], AiDramaChannel.tryParse);
    return channels.filter(({ id }, at) => channels.findIndex((each) => each.id === id) === at);
  },
};

/** A floor of dramas, or one order of a channel's list. */
export interface AiDramaModule {
  readonly id: number;
  readonly name: string;
  readonly moduleType: number;
  readonly type: 'module' | 'topic';
  readonly topicId: number;
  readonly total: number;
  readonly dramas: readonly AiDrama[];
}

export const AiDramaModule = {
  tryParse(json: JsonObject): AiDramaModule | undefined {
    const id = toInt(json.id);
    if (id < 1) return undefined;
    return {
      id,
      name: toStr(json.name),
      moduleType: toInt(json.module_type),
      type: toStr(json.type) === 'topic' ? 'topic' : 'module',
      topicId: toInt(json.topic_id),
      total: toInt(json.total),
      dramas: AiDrama.parseList(json.dramas),
    };
  },

  /** The service keeps these in order by itself; their lists are cut after some pages. */
  isSystem: ({ moduleType }: Pick<AiDramaModule, 'moduleType'>): boolean => moduleType >= 1 && moduleType <= 3,
};
