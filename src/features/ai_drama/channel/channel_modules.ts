import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { AiDramaChannel, AiDramaModule } from '@/domain/models/ai_drama/channel';
import { AiDramaJson } from '@/domain/models/ai_drama/json';
import { looseObject } from '@/domain/parse';

interface ModulePage {
  /** The channel that the service answers for; it may know it under another id by now. */
  channel: AiDramaChannel | undefined;
  modules: AiDramaModule[];
  hasMore: boolean;
}

/** One page of a channel's modules, or why there is none. */
export async function fetchModules(channelId: number, page: number): Promise<ModulePage | { failure: string }> {
  const answer = await AiDramaApiRepository.getChannelModules(channelId, page);
  if (answer.code !== 1) return { failure: answer.error || '未知原因' };
  const { channel, list, modules, has_more } = looseObject(answer.data);
  return {
    channel: AiDramaChannel.tryParse(looseObject(channel)),
    modules: AiDramaJson.parseList(list ?? modules, AiDramaModule.tryParse),
    hasMore: AiDramaJson.toBool(has_more),
  };
}
