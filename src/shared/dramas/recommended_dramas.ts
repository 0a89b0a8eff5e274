import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { AiDramaBannerItem } from '@/domain/models/ai_drama/banner';
import { AiDrama } from '@/domain/models/ai_drama/drama';
import { looseObject } from '@/domain/parse';

const detailsAtOnce = 2;
const details = new Map<number, AiDrama>();

/**
 * Shows the recommended dramas, and again whenever more is known of them: recommendations tell no price, and not always
 * tags and author. False when the service does not tell them.
 */
export async function showRecommended(
  show: (dramas: readonly AiDrama[]) => void,
  isWanted: () => boolean,
): Promise<boolean> {
  const { code, data } = await AiDramaApiRepository.getHomeBanners();
  const { list } = looseObject(data);
  if (code !== 1 || !Array.isArray(list)) return false;
  const items = AiDramaBannerItem.parseList(list);
  const tell = () =>
    isWanted() && show(items.map((item) => AiDramaBannerItem.toCardDrama(item, details.get(idOf(item)))));
  tell();
  const lacking = items.map(idOf).filter((id) => !details.has(id));
  for (let at = 0; at < lacking.length && isWanted(); at += detailsAtOnce) {
    await Promise.all(lacking.slice(at, at + detailsAtOnce).map(learn));
    tell();
  }
  return true;
}

const idOf = ({ drama }: AiDramaBannerItem): number => drama.id;

async function learn(id: number): Promise<void> {
  const { code, data } = await AiDramaApiRepository.getDetail(id);
  const detail = code === 1 ? AiDrama.tryParse(looseObject(looseObject(data).drama)) : undefined;
  if (detail?.id === id) details.set(id, detail);
}
