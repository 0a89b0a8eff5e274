/*
 * Shows a grid of dramas for one floor, one topic or the newest ones. The route arguments are
 * parsed once; if they don't parse, an error with a way back stands in for the list. Otherwise the
 * pages are fetched as the type demands, and the total they report feeds the subtitle.
 */
import { useCallback, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import type { RouteProps } from '@/core/router/page';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { ErrorView } from '@/kit/widgets/status_view';
import { AiDramaListArgs } from '@/shared/dramas/ai_drama_nav';
import { DramaGrid } from '@/shared/dramas/ai_drama_paged_view';
import { DramaCard } from '@/shared/dramas/drama_card';
import { pagesOfDramas } from '@/shared/dramas/drama_pages';
import { AiDramaSecondaryScaffold } from '../widgets/drama_scaffold';

const titles = { module: '更多', new: '新剧', topic: '专题' };

function fetchPage({ type, id, channelId, systemModule }: AiDramaListArgs, page: number) {
  if (type === 'new') return AiDramaApiRepository.getNewDramas(page);
  // This request takes neither a page nor an id, unlike the one for modules.
  if (type === 'topic') return AiDramaApiRepository.getTopicDramas();
  return AiDramaApiRepository.getModuleDramas(id, page, channelId, systemModule);
}

/** All dramas of a floor or a topic, or the newest ones. */
export function AiDramaListPage({ args }: RouteProps<'/ai_drama/list'>) {
  const [list] = useState(() => AiDramaListArgs.fromRouteArguments(args));
  // List is a component of its own so that its hooks run only with arguments that parsed.
  if (list) return <List args={list} />;
  return (
    <AiDramaSecondaryScaffold title="剧列表">
      <ErrorView text="参数错误" action={{ text: '返回', run: () => void navigator.back() }} />
    </AiDramaSecondaryScaffold>
  );
}

function List({ args }: { args: AiDramaListArgs }) {
  const isNew = args.type === 'new';
  const [total, setTotal] = useState(args.total);
  // Made once, so that new renders keep the pages already loaded. A page that reports a total of 0
  // leaves the earlier number standing; below 1, and for new dramas, no subtitle is shown.
  const [list] = useState(() =>
    pagesOfDramas(
      (page) => fetchPage(args, page),
      (page) => page.total > 0 && setTotal(page.total),
    ),
  );
  const card = useCallback((drama: AiDrama) => <DramaCard drama={drama} markNew={isNew} />, [isNew]);
  return (
    <AiDramaSecondaryScaffold
      title={args.title || titles[args.type]}
      subtitle={isNew || total < 1 ? undefined : `共 ${total} 部`}
    >
      <DramaGrid list={list} row={card} />
    </AiDramaSecondaryScaffold>
  );
}
