/*
 * Feeds the channel that opens first: a paged list of modules, and beside it the placements of
 * advertisements. Asking for page 1 of the list also asks for the advertisements, so a refresh
 * renews both, yet neither waits for the other. Advertisements live in the store's state, while
 * the floors live in their own list, which is disposed together with the controller.
 */
import { ServerConfig } from '@/core/globals/server_config';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { Store } from '@/core/state/notifier';
import { Questions } from '@/core/state/questions';
import { AiDramaAdPlacements } from '@/domain/models/ai_drama/ads';
import { AiDramaApiException } from '@/domain/models/ai_drama/answers';
import type { AiDramaChannel, AiDramaModule } from '@/domain/models/ai_drama/channel';
import { type PageAnswer, PagedList } from '@/kit/paged/paged_list';
import { ToastService } from '@/kit/toast/toast_service';
import { SeenAds } from '@/shared/advertising/seen_ads';
import { fetchModules } from './channel_modules';

interface FloorsState {
  ads: AiDramaAdPlacements;
  adsLoading: boolean;
  adsError: string;
}

const hasAny = ({ bannerAds, feedAds }: AiDramaAdPlacements) => bannerAds.length + feedAds.length > 0;

/** The floors of the first channel, and the advertisements among them. */
export class FloorsController extends Store<FloorsState> {
  readonly floors: PagedList<AiDramaModule>;
  readonly seen = new SeenAds();
  private readonly questions = new Questions();

  constructor(
    private readonly channel: AiDramaChannel,
    private readonly onResolved: (channel: AiDramaChannel) => void,
  ) {
    // Those of the start are there before anybody has asked.
    super({ ads: AiDramaAdPlacements.fromAds(ServerConfig.appConfig.ads), adsLoading: false, adsError: '' });
    // The list asks for its first page without a number, and the default makes that page 1.
    this.floors = new PagedList({ key: ({ id }) => id, load: (page = 1) => this.load(page) });
  }

  async loadAds(): Promise<void> {
    // In this mode the placements are emptied and no request is sent.
    if (ServerConfig.verifyingMode) return this.set({ ads: AiDramaAdPlacements.fromAds([]), adsError: '' });
    this.set({ adsLoading: true });
    const counts = this.questions.ask();
    const { ads, adsError } = await this.fetchAds();
    // Both can change during the wait: an answer that no longer counts, or one that comes after
    // dispose, must not write to the state.
    if (!counts() || this.disposed) return;
    // A failed fetch brings no ads, so those shown before stay.
    this.set({ adsLoading: false, adsError, ads: ads ?? this.state.ads });
    // With nothing to show, the error is left to the header, which prints it beside a retry
    // button.
    if (adsError !== '' && hasAny(this.state.ads)) ToastService.show(adsError);
  }

  override dispose(): void {
    this.floors.dispose();
    super.dispose();
  }

  private async fetchAds(): Promise<{ ads?: AiDramaAdPlacements; adsError: string }> {
    try {
      const ads = AiDramaAdPlacements.fromResponse(await AiDramaApiRepository.getHomeAds());
      return { ads, adsError: ads ? '' : '广告数据异常' };
    } catch (failure) {
      // Just the service's own exception becomes a text; another error is passed on, not hidden
      // behind a message about advertisements.
      if (!(failure instanceof AiDramaApiException)) throw failure;
      return { adsError: `广告加载失败：${failure.error}` };
    }
  }

  private async load(page: number): Promise<PageAnswer<AiDramaModule, number>> {
    // Not awaited, so slow advertisements do not hold back the floors.
    if (page === 1) void this.loadAds();
    const answer = await fetchModules(this.channel.id, page);
    if ('failure' in answer) return answer;
    const { channel, modules, hasMore } = answer;
    if (channel && channel.id !== this.channel.id) this.onResolved(channel);
    // Floors without dramas are dropped, so a page can come out empty though more follow: page 2
    // with nothing but empty modules gives no items, next 3 and goesOn true.
    const items = modules.filter(({ dramas }) => dramas.length > 0);
    return { items, next: hasMore ? page + 1 : undefined, goesOn: hasMore };
  }
}
