/*
 * Shows the dramas of one tag, given by name and perhaps by id in the route's arguments. An id
 * below 1 counts as unknown, and the tag is then looked up by its name. The id found goes into the
 * state, which mounts the two lists, recommended and hottest; a lookup that fails shows an error
 * with a retry instead.
 */
import { useCallback, useEffect, useState } from 'react';
import type { RouteProps } from '@/core/router/page';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { AiDramaJson } from '@/domain/models/ai_drama/json';
import { AiDramaTag } from '@/domain/models/ai_drama/tag';
import { looseObject } from '@/domain/parse';
import { TabPosition } from '@/kit/tabs/tab_position';
import { ErrorView } from '@/kit/widgets/status_view';
import { AiDramaNav } from '@/shared/dramas/ai_drama_nav';
import { DramaCard } from '@/shared/dramas/drama_card';
import { pagesOfDramas } from '@/shared/dramas/drama_pages';
import { OrderedDramas, OrderedDramasSoon } from '../channel/ordered_dramas';
import { AiDramaSecondaryScaffold } from '../widgets/drama_scaffold';

/** Its id, or why there is none. */
async function findTag(wanted: string): Promise<number | string> {
  // The type of the result tells how it went: a number is the id, a string is the text to show.
  // The name must match exactly, and a tag that is not in the list gets a text of its own.
  const { code, data, error } = await AiDramaApiRepository.getTags();
  if (code !== 1) return `加载失败：${error || '请稍后重试'}`;
  return AiDramaTag.parseList(data).find(({ name }) => name === wanted)?.id ?? '该标签暂不可用';
}

/** The dramas that carry one tag. */
export function AiDramaTagPage({ args }: RouteProps<'/ai_drama/tag'>) {
  const { tagName, tagId } = looseObject(args);
  const name = AiDramaJson.toStr(tagName).trim();
  const [id, setId] = useState(AiDramaJson.toInt(tagId));
  // An empty name is an error from the first render on, whatever the id, because the error is
  // checked before the id below.
  const [error, setError] = useState(name === '' ? '标签参数无效' : '');

  const resolve = useCallback(async () => {
    if (name === '') return;
    // Clearing the error first brings the placeholders back while a retry runs.
    setError('');
    const found = await findTag(name);
    if (typeof found === 'number') setId(found);
    else setError(found);
  }, [name]);
  // Runs while the id is unknown and stops once one is set. A failed lookup changes neither id nor
  // resolve, so it is not repeated until the viewer asks for it.
  useEffect(() => {
    if (id < 1) void resolve();
  }, [id, resolve]);

  return (
    <AiDramaSecondaryScaffold title={name || '标签'}>
      {error !== '' ? (
        <ErrorView text={error} retry={() => void resolve()} />
      ) : id > 0 ? (
        <TaggedDramas id={id} name={name} />
      ) : (
        <OrderedDramasSoon />
      )}
    </AiDramaSecondaryScaffold>
  );
}

function TaggedDramas({ id, name }: { id: number; name: string }) {
  const [at] = useState(() => new TabPosition());
  // Both lists are made on the first render and keep the id of that moment. That works because
  // this part mounts only when the id is known. The first one searches with an empty keyword, so
  // the tag alone decides.
  const [orders] = useState(() => [
    {
      id: 'default',
      label: '推荐',
      testId: 'ai_drama_tag_recommended',
      list: pagesOfDramas((page) => AiDramaApiRepository.search('', page, id)),
    },
    {
      id: 'hot',
      label: '最热',
      testId: 'ai_drama_tag_hottest',
      list: pagesOfDramas((page) => AiDramaApiRepository.getDramaList(page, 'hot', id)),
    },
  ]);
  // A press on the tag of this very page does nothing, as it would open the same page again. The
  // tag is trimmed to compare it with the name, which was trimmed too.
  const card = useCallback(
    (drama: AiDrama) => (
      <DramaCard drama={drama} onTag={(tag) => tag.trim() !== name && void AiDramaNav.toTagOf(drama, tag)} />
    ),
    [name],
  );
  return <OrderedDramas at={at} orders={orders} emptyText="暂无相关短剧" row={card} />;
}
