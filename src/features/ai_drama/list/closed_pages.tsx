import { notEnabledText } from '@/core/services/api/api_ai_drama';
import { EmptyView } from '@/kit/widgets/status_view';
import { AiDramaSecondaryScaffold } from '../widgets/drama_scaffold';

/** Lists that the service does not offer yet: dramas that are wished for, and those whose next episodes are. */
const closedPage = (title: string) => () => (
  <AiDramaSecondaryScaffold title={title}>
    <EmptyView text={notEnabledText} />
  </AiDramaSecondaryScaffold>
);

export const AiDramaWishPage = closedPage('心愿榜');
export const AiDramaUrgePage = closedPage('催更');
